using Engine;
using Sunmere;

if (args is ["sound", .. var names]) return SoundWord.Run(names);

Window.Open(args.Contains("--window") ? WindowMode.Shown : WindowMode.Offscreen, "Sunmere", 1280, 720);
for (int i = 0; i < 3; i++) Window.Frame();
Console.WriteLine($"{Screen.Width} x {Screen.Height}, software {Gpu.Software}");
return 0;
