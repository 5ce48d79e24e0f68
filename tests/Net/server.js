// A chat server for the tests. It prints its port once it listens; with a key and a certificate it speaks TLS.
const fs = require("fs");
const { Server } = require("socket.io");

const [key, cert] = process.argv.slice(2).map((name) => fs.readFileSync(name));
const http = key ? require("https").createServer({ key, cert }) : require("http").createServer();
// What isn't for the chat is heard, and gets no answer.
http.on("request", (request) => request.resume().on("end", () => request.socket.destroy()));
const io = new Server(http, { pingInterval: 300, pingTimeout: 2000, transports: ["websocket"] });
const told = [];

io.on("connection", (socket) => {
  told.push("came");
  socket.on("disconnect", () => told.push("left"));
  socket.on("echo", (text) => socket.emit("echo", text));
  socket.on("type", (argument) => socket.emit("type", typeof argument));
  socket.on("object", () => socket.emit("object", { name: "msg", args: ["용", 1.5, null] }, "second"));
  socket.on("nothing", () => socket.emit("nothing"));
  socket.on("say", (text) => told.push(`said:${text}`));
  socket.on("told", () => socket.emit("told", told.join(" ")));
  socket.on("many", (count) => {
    for (let i = 0; i < count; i++) socket.emit("number", `${i}`);
  });
  socket.on("leave", () => socket.disconnect());
  socket.on("cut", () => socket.conn.transport.socket._socket.destroy());
  socket.on("freeze", () => process.kill(process.pid, "SIGSTOP"));
});
io.use((socket, next) => next(fs.existsSync("closed") ? new Error("full") : undefined));

http.listen(0, "127.0.0.1", () => console.log(http.address().port));
