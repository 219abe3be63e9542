using System.Runtime.CompilerServices;
using Varnolo.Players.Wallets;

namespace Varnolo.Match.Online;

/// <summary>Second names for members of <see cref="IPwFService"/>, which treat a room as a search for a match.</summary>
internal static class PwFServiceExtensions
{
    private static readonly ConditionalWeakTable<IPwFService, StrongBox<InGameSpendMethod>> SpendMethods = [];

    extension(IPwFService service)
    {
        public string? RoomID => service.RoomCode;

        /// <summary>How the next room is paid for, as of the last call of <see cref="GetCurrentSpendMethod"/>.</summary>
        public InGameSpendMethod CurrentSpendMethod => SpendMethods.TryGetValue(service, out var method) ? method.Value : InGameSpendMethod.Free;

        public InGameSpendMethod GetCurrentSpendMethod()
        {
            var method = service.UpdateSpendMethod();
            SpendMethods.AddOrUpdate(service, new(method));
            return method;
        }

        public void CreateMatch() => service.OpenRoom();

        public void StartMatchmaking(string roomCode) => service.JoinRoom(roomCode);

        public void CancelFindMatch() => service.AskToCloseRoom();

        public void CancelFindMatchConfirmed() => service.CloseRoom();
    }
}
