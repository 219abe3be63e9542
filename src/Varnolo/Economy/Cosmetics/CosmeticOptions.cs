using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Economy.Cosmetics;

/// <summary>Loads the pictures of boards and stones at startup.</summary>
internal sealed partial class CosmeticOptions : BaseService
{
    private const string Folder = "Data", BoardsName = "Board_Option_UI_Registry", StonesName = "Stone_Option_UI_Registry";

    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }

    public CosmeticOptions() : base(autoInitialize: true)
    {
        // Add the pictures to the resources, so that a ResourceLoadTask can load them and report how long that takes.
        Stage.Current.Resources.Add($"{Folder}/{BoardsName}", AssetRegistry.BoardCosmeticOptions);
        Stage.Current.Resources.Add($"{Folder}/{StonesName}", AssetRegistry.StoneCosmeticOptions);
    }

    public AssetRegistry? Boards { get; private set; }

    public AssetRegistry? Stones { get; private set; }

    protected override async Task OnInitialize()
    {
        Boards = await Load(BoardsName);
        Stones = await Load(StonesName);
    }

    private Task<AssetRegistry?> Load(string name) => new ResourceLoadTask<AssetRegistry>(Folder, name, LoadingPhaseTracker).Initialize();
}
