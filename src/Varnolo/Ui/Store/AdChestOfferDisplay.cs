/*
 * Polls the chest's cooldown and advert availability on each update, and touches the button only
 * when the resulting state changes.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Economy.Ads;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Shows on the button whether the advert chest is available, or how long the player has to wait.</summary>
internal sealed class AdChestOfferDisplay(PriceButton button, AdManager ads, AdCounterService adCounterService) : Stagelet
{
    private enum State { None, Ready, Counting, NoAdvert }

    /// <summary>
    /// GetState never returns None, so the first Update, which Awake runs, always sets up the
    /// button.
    /// </summary>
    private State _state;

    protected override void Awake() => Update();

    protected override void Update()
    {
        var state = GetState();
        if (state == _state) return;
        _state = state;
        button.IsInteractable = state != State.NoAdvert;
        button.Price = state == State.NoAdvert ? new(Phrases.ButtonLater, MenuIcons.Film) : Price.Ad;
        if (state == State.Counting) button.CoolDown(() => adCounterService.Counter.RemainingTimeSpan);
    }

    private State GetState()
    {
        // The cooldown is checked first, so a waiting player sees the countdown even when no
        // advert can be shown.
        if (adCounterService.IsOnCooldown) return State.Counting;
        return ads.CanShow(AdManager.PlacementIDs.RewardedAdChestClaims) ? State.Ready : State.NoAdvert;
    }
}
