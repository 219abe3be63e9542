using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>Handles taps on the player's own boosts. It sends signals to the board, which then reports the selected boost.</summary>
internal sealed class BoostTouchHandler(ISignalService signalService)
{
    private const string SourceView = "BoostBar";

    /// <summary>Raised when the player taps a boost that has run out.</summary>
    public event Action<BoostStateData>? BoostPurchaseRequested;

    /// <param name="expectedBoostId">The boost that a lesson asks for. It may be tapped before the turn has begun.</param>
    /// <returns>False if the tap has no effect now.</returns>
    public bool HandleBoostTouched(BoostStateData boost, string? playerId, string? expectedBoostId = null)
    {
        if (boost.IsSelected)
        {
            signalService.Emit(new CancelBoostSignal { SourceView = SourceView, PlayerId = playerId });
            return true;
        }
        if (boost.IsOutOfStock)
        {
            BoostPurchaseRequested?.Invoke(boost);
            return true;
        }
        var isUsable = boost is { IsPlayable: true, IsPlayerTurn: true } || boost.BoostId == expectedBoostId;
        if (boost.InventoryCount < 1 || !isUsable) return false;
        signalService.Emit(new BoostSignal { SourceView = SourceView, BoostType = boost.BoostId, PlayerId = playerId });
        return true;
    }
}
