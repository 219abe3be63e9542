/*
 * Loads the game's assemblies, collects the pairs of types in which one depends on the other, and
 * holds them against a table of floors. A type's namespace gives its room, and the room's position
 * in the table gives its floor. One test rejects uses that reach up, the other circles within a
 * floor, and both fail with a list of the offending pairs.
 */
using ArchUnitNET.Domain;
using ArchUnitNET.Loader;
using Varnolo.App;
using Varnolo.Debug;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Tests;

/// <summary>The house keeps its order: a room knows its neighbours and the rooms below, never one above.</summary>
public class FloorsTests
{
    private const string House = "Varnolo.";

    /// <summary>The rooms, from the ground up.</summary>
    private static readonly string[][] Floors =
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
    /// Loading is slow work done once, on first use, and shared by both tests. Each typeof names an
    /// assembly to load, so types in an assembly without one here aren't checked as users.
    /// </summary>
    private static readonly Lazy<(IType From, IType To)[]> Uses = new(static () =>
    [
        .. from type in new ArchLoader()
            .LoadAssemblies(typeof(MatchData).Assembly, typeof(ICloud).Assembly, typeof(Game).Assembly, typeof(TesterTools).Assembly, typeof(Pool).Assembly)
            .Build().Types
           where type.FullName.StartsWith(House)
           from target in type.Dependencies.Select(static dependency => dependency.Target).Distinct()
           where target.FullName.StartsWith(House)
           select (type, target),
    ]);

    [Fact]
    public void A_room_knows_none_above()
    {
        var reachingUp = Uses.Value.Where(static use => FloorOf(RoomOf(use.To)) > FloorOf(RoomOf(use.From)));
        AssertNone(reachingUp);
    }

    [Fact]
    public void Neighbours_know_each_other_in_a_circle_only_through_interfaces()
    {
        // Uses of an interface are dropped. If A uses a class of B and B uses only an interface of
        // A, the way back is missing and there is no circle.
        var neighbours = Uses.Value
            .Where(static use => use.To is not Interface && RoomOf(use.From) != RoomOf(use.To) && FloorOf(RoomOf(use.From)) == FloorOf(RoomOf(use.To)))
            .ToLookup(static use => RoomOf(use.From));
        // Keeps the rooms that can reach themselves, and of their uses only those that lead back,
        // so that innocent uses aren't listed.
        var circles = Floors.SelectMany(static rooms => rooms)
            .Where(room => Reaches(room, room, []))
            .SelectMany(room => neighbours[room].Where(use => Reaches(RoomOf(use.To), room, [])));
        AssertNone(circles);

        // Adding to seen fails for a room already visited, which ends the recursion in circles
        // that don't contain the target.
        bool Reaches(string from, string to, HashSet<string> seen) =>
            neighbours[from].Select(static use => RoomOf(use.To)).Distinct().Any(next => next == to || seen.Add(next) && Reaches(next, to, seen));
    }

    private static void AssertNone(IEnumerable<(IType From, IType To)> uses)
    {
        string[] lines = [.. uses.Select(static use => $"{use.From.FullName} knows {use.To.FullName}").Distinct().Order()];
        Assert.True(lines.Length == 0, string.Join("\n", lines));
    }

    private static int FloorOf(string room) => Array.FindIndex(Floors, rooms => rooms.Contains(room));

    /// <summary>
    /// The longest match wins: Varnolo.Tracking.Game.X matches both Tracking and Tracking.Game,
    /// which lie on different floors. The final dot keeps a room from matching a longer name that
    /// merely begins the same.
    /// </summary>
    private static string RoomOf(IType type) =>
        Floors.SelectMany(static rooms => rooms).Where(room => type.FullName.StartsWith($"{House}{room}.")).MaxBy(static room => room.Length)
        ?? throw new InvalidOperationException($"{type.FullName} lies in no room of the house");
}
