using Levels;
using Levels.Journey;

// Run this in the repository's root folder. Without arguments it writes the tables. `--check` only reports whether they are up to date.
var tables = LevelTables.Create(Strengths.Read());
if (args is ["--check"])
{
    string[] stalePaths = [.. tables.Where(static table => !table.IsFresh).Select(static table => table.Path)];
    foreach (var path in stalePaths) Console.Error.WriteLine($"{path} is out of date. Run tools/Levels and commit the tables that it writes");
    return stalePaths.Length == 0 ? 0 : 1;
}
foreach (var table in tables)
{
    table.Write();
    var duplicates = table.Duplicates > 0 ? $", {table.Duplicates} duplicates merged" : "";
    // Five lines of a table aren't rows.
    Console.WriteLine($"{table.Path}: {table.Text.Count(static letter => letter == '\n') - 5} rows, {table.Text.Length / 1024} KB{duplicates}");
}
return 0;
