Console.WriteLine("Varnolo");
