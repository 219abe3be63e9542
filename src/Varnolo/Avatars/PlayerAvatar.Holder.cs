namespace Varnolo.Avatars;

// The local player's avatar is never destroyed to make room for someone else. It waits in the holder, which is a slot of its own.
public sealed partial class PlayerAvatar
{
    private void MakeRoom()
    {
        if (CurrentProfile is { IsLocalPlayer: true }) StorePlayerAvatar();
        else DestroyAvatar();
    }

    /// <summary>Moves the local player's avatar from this slot to the holder.</summary>
    public void StorePlayerAvatar()
    {
        if (set.PlayerHolder == this) return;
        if (set.PlayerHolder.HasAvatar()) throw new InvalidOperationException("Player avatar holder contains something its not supposed to.");
        SwitchAvatarViewWith(set.PlayerHolder);
    }

    /// <summary>Moves the local player's avatar from the holder to this slot, if it's there. It replaces an avatar in this slot, which is destroyed.</summary>
    public void RetrievePlayerAvatar()
    {
        if (set.PlayerHolder.CurrentProfile is { IsLocalPlayer: true }) SwitchAvatarViewWith(set.PlayerHolder);
        set.PlayerHolder.ClearAvatar();
    }
}
