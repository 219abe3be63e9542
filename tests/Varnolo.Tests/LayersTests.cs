/*
 * Finds which types of the game depend on each other and checks that these uses respect the order
 * of the layers. ModuleOf assigns a type to a module by its namespace, and LayerOf turns the
 * module into its index in the table, where a larger index is a higher layer. Both tests filter
 * the same set of uses and pass the forbidden ones to AssertNone, which prints them.
 */
using ArchUnitNET.Domain;
using ArchUnitNET.Loader;
using Varnolo.App;
using Varnolo.Debug;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Tests;

/// <summary>Checks that modules only use their own layer and the layers below, as docs/architecture.md describes.</summary>
public class LayersTests
{
    private const string Root = "Varnolo.";

    /// <summary>The modules of each layer, from the bottom up.</summary>
    private static readonly string[][] Layers =
    [
        ["Core"],
        [
            "Match.Engine", "Match.Duels", "Match.Ai", "Match.Older", "Config", "Online", "Tracking", "Settings", "Languages", "Art", "Avatars.Rig", "Sound",
            "Ui.Toolkit",
        ],
        ["Save", "Ui.Navigation", "Ui.Widgets"],
        ["Players", "Avatars"],
        ["Match.Session", "Match.Online"],
        ["Economy"],
        ["LiveOps"],
        ["Ui.Parts"],
        [
            "Boards", "LegacyBoard", "Tutorial", "Onboarding", "Tracking.Game", "Ui.Match", "Ui.Map", "Ui.Menus", "Ui.Online", "Ui.Popups", "Ui.Store",
            "Ui.Results",
        ],
        ["App", "Debug"],
    ];

    /// <summary>
    /// Evaluated once and shared by the tests. Targets outside the root namespace are dropped,
    /// because ModuleOf would throw for library types. A new assembly needs a typeof here before
    /// its types are checked.
    /// </summary>
    private static readonly Lazy<(IType From, IType To)[]> Uses = new(static () =>
    [
        .. from type in new ArchLoader()
            .LoadAssemblies(typeof(MatchData).Assembly, typeof(ICloud).Assembly, typeof(Game).Assembly, typeof(TesterTools).Assembly, typeof(Pool).Assembly)
            .Build().Types
           // Former names refer to all modules, but no module uses them.
           where type.FullName.StartsWith(Root) && !type.FullName.StartsWith(typeof(FormerNames).FullName!)
           from target in type.Dependencies.Select(static dependency => dependency.Target).Distinct()
           where target.FullName.StartsWith(Root)
           select (type, target),
    ]);

    [Fact]
    public void Modules_never_depend_on_a_higher_layer()
    {
        // Uses within the same layer pass this test; only the next one looks at them.
        var upward = Uses.Value.Where(static use => LayerOf(ModuleOf(use.To)) > LayerOf(ModuleOf(use.From)));
        AssertNone(upward);
    }

    [Fact]
    public void Circular_dependencies_within_a_layer_go_through_interfaces()
    {
        // Only uses of concrete types in another module of the same layer count, so an interface
        // in one direction is enough to break a cycle.
        var usesWithinLayer = Uses.Value
            .Where(static use => use.To is not Interface && ModuleOf(use.From) != ModuleOf(use.To) && LayerOf(ModuleOf(use.From)) == LayerOf(ModuleOf(use.To)))
            .ToLookup(static use => ModuleOf(use.From));
        // A module is part of a cycle if it can reach itself. Of its uses, only those whose target
        // leads back to it are reported.
        var cycles = Layers.SelectMany(static modules => modules)
            .Where(module => Reaches(module, module, []))
            .SelectMany(module => usesWithinLayer[module].Where(use => Reaches(ModuleOf(use.To), module, [])));
        AssertNone(cycles);

        // The target is compared before seen is consulted, so the starting module can be found
        // again. A module visited earlier isn't followed twice, which keeps the search finite.
        bool Reaches(string from, string to, HashSet<string> seen) =>
            usesWithinLayer[from].Select(static use => ModuleOf(use.To)).Distinct().Any(next => next == to || seen.Add(next) && Reaches(next, to, seen));
    }

    private static void AssertNone(IEnumerable<(IType From, IType To)> uses)
    {
        // Sorted so that the message stays the same between runs, whatever order the types were
        // loaded in.
        string[] lines = [.. uses.Select(static use => $"{use.From.FullName} uses {use.To.FullName}").Distinct().Order()];
        Assert.True(lines.Length == 0, string.Join("\n", lines));
    }

    /// <summary>
    /// Gives -1 for an unknown module, but ModuleOf returns only names from the table.
    /// </summary>
    private static int LayerOf(string module) => Array.FindIndex(Layers, modules => modules.Contains(module));

    /// <summary>
    /// Module names can overlap, so the longest match decides: Varnolo.Avatars.Rig.X belongs to
    /// Avatars.Rig in layer 1, not to Avatars in layer 3. A type without a match throws, so a new
    /// module must be entered in the table.
    /// </summary>
    private static string ModuleOf(IType type) =>
        Layers.SelectMany(static modules => modules).Where(module => type.FullName.StartsWith($"{Root}{module}.")).MaxBy(static module => module.Length)
        ?? throw new InvalidOperationException($"{type.FullName} belongs to no module");
}
