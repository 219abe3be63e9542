using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Online.Ranks;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Introduces one of the two players before a match. The local player slides in from the left, the opponent from the right.</summary>
/// <param name="profile">The player to introduce.</param>
/// <param name="boosts">The IDs of this player's boosts, as used in matches.</param>
/// <param name="isRanked">Whether trophies are at stake.</param>
/// <param name="avatar">Returns this player's avatar, or null if it isn't available.</param>
/// <param name="scene">Returns the scene behind the avatar.</param>
public sealed class PvPVersusProfileSet(
    Profile profile, IReadOnlyList<string>? boosts, bool isRanked, Func<AvatarControl?> avatar, Func<SceneChange?> scene) : Widget
{
    /// <summary>How far the panel is from the middle, towards the side from which it comes.</summary>
    private const float Offset = 24;

    public override Vector2 PreferredSize => new(1000, 520);

    protected override void Build()
    {
        var isOwn = profile.IsLocalPlayer;
        // The opponent's panel is the mirror image of the player's.
        var side = isOwn ? 1 : -1;
        var colorScheme = isOwn ? ColorScheme.Player : ColorScheme.Opponent;
        var face = new AvatarFrame(isOwn ? Palette.Player : Palette.Opponent) { IsTicklish = true, Scene = scene };
        face.Show(profile.Outfit, avatar);
        // Begin outside the window, however wide it is.
        var distance = Math.Max(1100, Stage.View.Visible.Width / 3);
        var glide = Curve.Between(-side * (Offset + distance), -side * Offset, .45f, Curve.Settle);
        var panel = new Stagenode("Panel")
        {
            new ClipPlayer(new(new ClipTrack(ClipProperty.X, glide))) { PlaysOnEnable = true },
            new StackedRtlLayout(),
            new Picture(SlabArt.Slab(colorScheme, 96, 20)),
            face.In(Rect.Around(-side * 290, 10, 340, 340)),
            new Stagenode("Name", Rect.Around(side * 170, 110, 560, 112))
            {
                new Label(CombinedText.Untranslated(profile.Username), colorScheme.TextStyle(FontSize.Action)) { Fit = TextFit.Shrink },
            },
        }.Fill();
        if (isRanked) panel.Add(BuildLeague(side));
        panel.Add(new DuelPlayerPowerupsDisplay(boosts ?? []).In(Rect.Around(side * 170, -120, 448, 96)));
        Node.Add(panel);
        Node.Add(new StackedRtlLayout());
        Node.Add(new MovesInWideWindows(from: Rect.Around(Node.AnchoredPosition, Node.Size), to: Rect.Around(-side * 600, 0, Node.Size.X, Node.Size.Y)));
    }

    private Stagenode BuildLeague(int side)
    {
        const float shieldSize = 100;
        var trophies = new Label(CombinedText.Number(profile.Trophies), Typography.Bold(FontSize.Title));
        var textWidth = trophies.PreferredSize.X;
        return new("League", Rect.Around(side * 170, 8, 480, 88))
        {
            new DuelRankMiniDisplay(profile.Trophies).In(Rect.Around(-textWidth / 2, 0, shieldSize, shieldSize)),
            new Stagenode("Trophies", Rect.Around(shieldSize / 2, 0, textWidth, 72)) { trophies },
            new RtlLayout(),
        };
    }

    /// <summary>Mirrors the panels only where one is above the other. Side by side, each is on the side that its player has on the board.</summary>
    private sealed class StackedRtlLayout : RtlLayout
    {
        protected override bool Mirrors => base.Mirrors && !Stage.View.Visible.IsWide;
    }
}
