using Varnolo.Match.Engine;

namespace Varnolo.Match.Online;

/// <summary>Second names for members of <see cref="INetworkAdaptor"/>.</summary>
internal static class NetworkAdaptorExtensions
{
    extension(INetworkAdaptor adaptor)
    {
        /// <summary>Sends one of the player's own moves, which is a remote move for the opponent.</summary>
        public bool SubmitRemoteMove(Move move) => adaptor.SendMove(move);

        public void SubmitAbortMatch() => adaptor.ReportLeaving();

        /// <summary>Reports an opponent who has stopped responding. The referee has its own timeout, so none starts here.</summary>
        public void StartDisconnectTimeout(DateTime lastMoveTimestamp) => adaptor.ReportSilentOpponent(lastMoveTimestamp);
    }
}
