/*
 * Shows popups about the star chest, one that explains it and one that offers to open it once
 * full. The shared base class starts with an empty content node and rebuilds it in EnableView, so
 * that the chest and star counts are current each time. Each subclass only describes its frame in
 * Build, from the values it is given.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Chests;

/// <summary>A popup about the current star chest.</summary>
internal abstract partial class StarChestPopup : View
{
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }
    [Injected] private partial UIService UIService { get; }

    protected StarChestPopup()
    {
        Content = new Stagenode("Content").Fill();
        OnDismiss = Close;
    }

    protected override void EnableView()
    {
        // Loops over a copy, because destroying a child changes the child list. Without this step,
        // frames from earlier showings would pile up.
        foreach (var child in Content!.Children.ToArray()) child.DestroyNow();
        Content.Add((Stagenode)Build(GachaManager.GetStarChest(), Sprites.Resource, GachaManager.GetStars(), GachaManager.UnlockStars));
        Content.Get<Curtain>()?.Lower();
        base.EnableView();
    }

    protected void Close() => UIService.GoBackPopup();

    internal abstract PopupFrame Build(Chest chest, SpriteRepository? sprites, int stars, int needed);

    internal static Sprite GetPicture(Chest chest) => ChestGraphicsCollection.GetChestGraphics(chest.GraphicsObject).Closed;
}

/// <summary>Explains what the star chest is and how many more stars it needs.</summary>
internal sealed class StarChestInfoPopup : StarChestPopup, IView<PopupMenu>
{
    public PopupMenu ViewType => PopupMenu.StarChestInfoPopup;

    /// <summary>
    /// The bar's value is capped at its goal: with 25 stars and 20 needed, it gets 20 of 20.
    /// </summary>
    internal override PopupFrame Build(Chest chest, SpriteRepository? sprites, int stars, int needed) => new(Phrases.ChestStar)
    {
        Hero = GetPicture(chest),
        Body =
        [
            new Paragraph(Phrases.ChestNeeds(needed)),
            new RewardSlots(ChestContents.Describe(chest, sprites)),
            new ProgressBar(needed, Math.Min(stars, needed), TreasureArt.Star),
        ],
        Main = new MainButton(Phrases.ButtonOk, Close),
        Close = Close,
    };
}

/// <summary>Shown when the first star chest is full.</summary>
internal sealed class StarChestTutorialPopup : StarChestPopup, IView<PopupMenu>
{
    public PopupMenu ViewType => PopupMenu.StarChestTutorialPopup;

    internal override PopupFrame Build(Chest chest, SpriteRepository? sprites, int stars, int needed) => new(Phrases.ChestFull)
    {
        Hero = GetPicture(chest),
        Body = [new Paragraph(Phrases.ChestFullText)],
        Main = new MainButton(Phrases.ButtonOpen, OpenStarChest),
    };

    private void OpenStarChest()
    {
        // Close has to come first. If the chest can't be opened, Open shows the info popup, and a
        // later GoBackPopup could close that one instead.
        Close();
        Stage.Scenes.FindFirst<OrbBarView>()?.Open();
    }
}
