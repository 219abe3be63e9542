// The evening alone, in a program small enough to be compiled natively, as players get the game: see NativeEvening.
Bench.EveningBench.Run();
