Console.WriteLine("Storvane");
