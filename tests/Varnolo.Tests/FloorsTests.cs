using ArchUnitNET.Domain;
using ArchUnitNET.Loader;
using Varnolo.App;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;

namespace Varnolo.Tests;

/// <summary>The house keeps its order: a room knows its neighbours and the rooms below, never one above.</summary>
public class FloorsTests
{
    /// <summary>The rooms, from the ground up.</summary>
    private static readonly string[][] Floors =
    [
        ["Core"],
        ["Match.Engine", "Match.Duels", "Match.Ai", "Config", "Online", "Tracking", "Settings", "Art", "Sound", "Ui.Toolkit"],
        ["Save", "Ui.Navigation", "Ui.Widgets"],
        ["Players"],
        ["Match.Session", "Economy", "LiveOps"],
        ["Boards", "LegacyBoard", "Tutorial", "Tracking.Game", "Ui.Match", "Ui.Map", "Ui.Menus", "Ui.Popups", "Ui.Store", "Ui.Results"],
        ["App", "Debug"],
    ];

    [Fact]
    public void NoRoomKnowsOneAbove()
    {
        const string House = "Varnolo.";
        var architecture = new ArchLoader().LoadAssemblies(typeof(MatchData).Assembly, typeof(ICloud).Assembly, typeof(Game).Assembly).Build();
        string[] reachingUp =
        [
            .. from type in architecture.Types
               where type.FullName.StartsWith(House)
               let floor = FindFloor(type)
               from target in type.Dependencies.Select(dependency => dependency.Target).Distinct()
               where target.FullName.StartsWith(House) && FindFloor(target) > floor
               select $"{type.FullName} knows {target.FullName}",
        ];
        Assert.True(reachingUp.Length == 0, string.Join("\n", reachingUp.Distinct()));

        static int FindFloor(IType type)
        {
            var room = Floors.SelectMany(static rooms => rooms).Where(room => type.FullName.StartsWith($"{House}{room}.")).MaxBy(static room => room.Length);
            Assert.True(room != null, $"{type.FullName} lies in no room of the house");
            return Array.FindIndex(Floors, rooms => rooms.Contains(room));
        }
    }
}
