#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Everything that screens and the model hand around: counted references, made in two phases by make().
// Objects belong to the engine thread; only a WeakRef may be copied or dropped elsewhere.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    void retain() { ++references; }
    void release() {
        if (--references == 0) delete this;
    }
    bool isShared() const { return references > 1; }

protected:
    virtual ~Object() {
        if (life) *life = nullptr;
    }

private:
    template<class T> friend class WeakRef;

    int references = 0;
    std::shared_ptr<Object*> life;  // made for the first WeakRef; empties when the object goes
};

// Holds an object for as long as the holder lives.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(T* to) : object(to) {
        if (object) object->retain();
    }
    Ref(const Ref& other) : Ref(other.object) {}
    Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    template<class U> Ref(const Ref<U>& other) : Ref(other.get()) {}
    ~Ref() {
        if (object) object->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    T* get() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }
    operator T*() const { return object; }

private:
    T* object = nullptr;
};

// Knows an object without keeping it: gives null once the object is gone.
template<class T> class WeakRef {
public:
    WeakRef() = default;
    WeakRef(T* to) {
        if (!to) return;
        Object* object = to;
        if (!object->life) object->life = std::make_shared<Object*>(object);
        life = object->life;
    }

    T* get() const { return life && *life ? static_cast<T*>(*life) : nullptr; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get(); }

private:
    std::shared_ptr<Object*> life;
};

// Keeps an object until the end of the frame, so that who just made it needn't.
void keepForFrame(Object* object);

// Lets go of what the frame kept. The engine calls it after each frame.
void endFrameObjects();

// Makes an object in two phases: null when its init() refuses.
template<class T, class... Args> T* make(Args&&... args) {
    Ref<T> object(new T);
    if (!object->init(std::forward<Args>(args)...)) return nullptr;
    keepForFrame(object);
    return object;
}

// Binds a callback to its owner: once the owner is gone, calling it does nothing.
template<class T, class F> auto whileAlive(T* owner, F callback) {
    return [weak = WeakRef<T>(owner), callback = std::move(callback)](
               auto&&... args) mutable -> std::void_t<std::invoke_result_t<F&, decltype(args)...>> {
        if (Ref<T> alive = weak.get()) callback(std::forward<decltype(args)>(args)...);
    };
}
