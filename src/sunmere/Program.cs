Console.WriteLine("Sunmere");
