using Levels;
using Levels.Journey;

// Run this in the repository's root folder. Without arguments it writes the tables. `--check` only reports whether they are up to date.
var tables = LevelTables.Create(Strengths.Read());
if (args is ["--check"])
{
    string[] stale = [.. tables.Where(static table => !table.IsFresh).Select(static table => table.Path)];
    foreach (var path in stale) Console.Error.WriteLine($"{path} is not what tools/Levels makes: run it and check in what it writes");
    return stale.Length == 0 ? 0 : 1;
}
foreach (var table in tables)
{
    table.Write();
    var duplicates = table.Duplicates > 0 ? $", {table.Duplicates} duplicates were consolidated" : "";
    Console.WriteLine($"{table.Path}: {table.Text.Count(static letter => letter == '\n') - 5} rows, {table.Text.Length / 1024} KB{duplicates}");
}
return 0;
