using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Ads;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows on its button whether the chest for an advert can be opened, or how long the player must wait.</summary>
internal sealed class AdChestOfferDisplay(PriceButton button, AdManager ads, AdCounterService adCounterService) : Stagelet
{
    private enum Face { None, Ready, Counting, NoAdvert }

    private Face _face;

    protected override void Awake() => Update();

    protected override void Update()
    {
        var face = adCounterService.IsOnCooldown ? Face.Counting : ads.CanShow(AdManager.PlacementIDs.RewardedAdChestClaims) ? Face.Ready : Face.NoAdvert;
        if (face == _face) return;
        _face = face;
        button.IsInteractable = face != Face.NoAdvert;
        button.Price = face == Face.NoAdvert ? new(Phrases.ButtonLater, MenuIcons.Film) : Price.Ad;
        if (face == Face.Counting) button.CoolDown(() => adCounterService.Counter.RemainingTimeSpan);
    }
}
