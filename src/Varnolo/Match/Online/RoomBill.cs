using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Online;

/// <summary>
/// Charges the player for a room for friends. The save contains the payment until a match is found, so that the room can be refunded even after a crash.
/// </summary>
internal sealed partial class RoomBill() : BaseService(autoInitialize: false)
{
    [Injected] private partial IPwFConfigProvider Config { get; }
    [Injected] private partial IPwfSaveDataProvider FreeRooms { get; }
    [Injected] private partial IRoomPayments Payments { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    private PlayerProfile Player => CharacterManager.Player;

    /// <summary>Gives back one used free room for each cooldown that has passed.</summary>
    public void RestoreFreeRooms()
    {
        if (FreeRooms.GetUsedFreeRoomCount() > 0) FreeRooms.CooldownFreeRoomGeneration(Config.FreeRoomGenerationCooldownHours);
    }

    /// <summary>Returns how the player has to pay for the next room.</summary>
    public InGameSpendMethod FindSpendMethod()
    {
        var isFree = Player.HasUnusedPaidRoom || FreeRooms.GetUsedFreeRoomCount() < Config.NumberOfFreeRoomGenerations;
        if (isFree) return InGameSpendMethod.Free;
        // If the setting is invalid, all rooms are free.
        return Enum.TryParse<InGameSpendMethod>(Config.PaymentMethod, out var paymentMethod) ? paymentMethod : InGameSpendMethod.Free;
    }

    /// <summary>Returns how long the player has to wait for a free room. Null if they have one, or if they never get one back.</summary>
    public TimeSpan? FindTimeToFreeRoom()
    {
        var missingRooms = FreeRooms.GetUsedFreeRoomCount() - Config.NumberOfFreeRoomGenerations + 1;
        if (missingRooms < 1 || Config.NumberOfFreeRoomGenerations < 1) return null;
        var freeAt = FreeRooms.GetLastFreeRoomTime() + missingRooms * TimeSpan.FromHours(Config.FreeRoomGenerationCooldownHours);
        return freeAt > GameClock.UtcNow ? freeAt - GameClock.UtcNow : null;
    }

    /// <summary>Uses a room that costs nothing now: one that the player has already paid for, or else a free one.</summary>
    public void UseFreeRoom()
    {
        if (Player.HasUnusedPaidRoom)
        {
            // The player has already watched an advert for this room.
            Player.HasUnusedPaidRoom = false;
            Charge(new(InGameSpendMethod.Ad));
        }
        else
        {
            FreeRooms.UseFreeRoomGeneration();
            Charge(new(InGameSpendMethod.Free));
        }
    }

    /// <returns>Whether the player has paid.</returns>
    public Task<bool> PayGems()
    {
        var payment = new OpenRoom(InGameSpendMethod.Currency, Config.PaymentAmount);
        // Unlike adverts, gems and the room must be saved together, or a crash could cost the player the gems.
        return Payments.PayGems(payment.Gems, paid: () => Charge(payment));
    }

    /// <returns>Whether the player has watched the advert.</returns>
    public async Task<bool> WatchAdvert()
    {
        var isWatched = await Payments.WatchAdvert();
        if (isWatched) Charge(new(InGameSpendMethod.Ad));
        return isWatched;
    }

    /// <summary>Called when a match has been found in the room. From then on, the room can't be refunded.</summary>
    public void Close() => SavePayment(null);

    /// <summary>Gives back what the player has paid for the room, unless that has been done or a match has been found.</summary>
    public void Refund()
    {
        if (Player.OpenRoom is not { } payment) return;
        SavePayment(null);
        GiveBack(payment);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Remembers what the player has paid for the room. If another room is still open, the new one replaces it, so it's refunded.</summary>
    private void Charge(OpenRoom payment)
    {
        var replacedPayment = Player.OpenRoom;
        // Do this first, because giving back gems saves the game immediately.
        SavePayment(payment);
        if (replacedPayment != null) GiveBack(replacedPayment);
    }

    private void GiveBack(OpenRoom payment)
    {
        switch (payment.PaidWith)
        {
            case InGameSpendMethod.Free:
                FreeRooms.ReturnFreeRoomGeneration();
                break;
            case InGameSpendMethod.Ad:
                // An advert can't be refunded, so the player gets the next room instead.
                Player.HasUnusedPaidRoom = true;
                break;
            default:
                Payments.GiveBackGems(payment.Gems);
                break;
        }
    }

    private void SavePayment(OpenRoom? payment)
    {
        Player.OpenRoom = payment;
        PlayerState.ScheduleSave();
    }
}
