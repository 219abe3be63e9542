using Varnolo.Match.Online.Identity;
using Varnolo.Online.Realtime;

namespace Varnolo.Match.Online.Ranks;

/// <summary>A player's rank in duels, in a form that can be stored in the cloud.</summary>
internal sealed class DuelInfo : SelfSerializer
{
    // The field's name is the key in the cloud.
    public long rank;

    public void BuildFrom(DuelPlayer player) => rank = player.rank;
}
