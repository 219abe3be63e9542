using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.PreMatch;

/// <summary>The player's loadout: the perk, and each boost with its count. A boost that has run out shows a way to get more.</summary>
public sealed class PrematchLoadout(PlayerProfile player, int nextLevel, IPowerUpsConfigProvider powerUps) : Widget
{
    private const float Side = 168, Step = 192;

    /// <summary>The positions of the first boost and of the perk.</summary>
    private const float FirstX = -300, PerkX = 300;

    /// <summary>Called when the player taps a boost.</summary>
    public Action<BoostKind>? OnBoostSelected { get; init; }

    public Action<BoostKind>? OnPerkSelected { get; init; }

    /// <summary>The slot of a boost that the player knows but has run out of, or null.</summary>
    public Stagenode? EmptySocket { get; private set; }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, Side);

    protected override void Build()
    {
        var x = FirstX;
        var missingBoostId = player.FindMissingBoost()?.ID;
        foreach (var kind in BoostKind.All.Where(static kind => !kind.IsPerk).OrderBy(GetUnlockLevel))
        {
            var slot = BuildSlot(kind).In(Rect.Around(x, 0, Side, Side));
            if (kind.PowerupId == missingBoostId) EmptySocket = slot;
            Node.Add(slot);
            x += Step;
        }
        Node.Add(new RtlLayout());
        if (BoostKind.Find(player.Loadout.Perk?.ID) is { } perk) Node.Add(BuildPerk(perk));
    }

    private int GetUnlockLevel(BoostKind kind) => powerUps.GetPowerUpData(kind.PowerupId).MinLevel;

    private BoostSlot BuildSlot(BoostKind kind)
    {
        var boost = player.Loadout.EquippedBoosts.Find(equipped => equipped.ID == kind.PowerupId);
        var count = boost == null ? 0 : player.GetPowerupAmount(boost);
        var unlockLevel = GetUnlockLevel(kind);
        if (count == 0 && nextLevel < unlockLevel) return new BoostSlot { Lock = Phrases.CardLock(unlockLevel) };
        return new BoostSlot(() => OnBoostSelected?.Invoke(kind))
        {
            Boost = count > 0 ? (kind.ColorScheme, kind.Icon, kind.Title) : null,
            Count = count,
            EmptyText = kind.Title,
        };
    }

    private Stagenode BuildPerk(BoostKind kind)
    {
        var (nameStyle, nameHeight) = Typography.FitTile(kind.Title.GetText(), ColorScheme.Lilac.TextStyle(FontSize.Tag), height: 48);
        return new("Perk", Rect.Around(PerkX, 0, Side, Side))
        {
            new Picture(SlabArt.Medal),
            new Button(() => OnPerkSelected?.Invoke(kind)),
            new Stagenode("Sign", Rect.Around(0, 36, 56, 56)) { new Picture(kind.Icon) },
            new Stagenode("Name", Rect.Around(0, -20, 88, nameHeight)) { new Label(kind.Title, nameStyle) { Fit = TextFit.WrapAndShrink } },
        };
    }
}
