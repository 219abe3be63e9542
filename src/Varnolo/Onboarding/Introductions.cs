using Stagix;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus;

namespace Varnolo.Onboarding;

/// <summary>What the hand shows in the menus. Each has a group of its own, since a later mark counts for all before it.</summary>
public static class Introductions
{
    /// <summary>From the first one on the map to the last boost, and to the second skins.</summary>
    private const int FirstLevelOnMap = 7, LastBoost = 40, SecondSkin = 39;

    /// <param name="screens">Where things are that it points at.</param>
    public static Stagenode Build(Stagenode screens, IUiReferenceStore steps)
    {
        var map = new MapNodeOnboard { Id = "map", Registers = [new("Main", 1)], Level = FirstLevelOnMap, LastLevel = FirstLevelOnMap };
        var node = new Stagenode("Introductions")
        {
            new OnboardingManager { GameUI = screens },
            new Stagenode("Map") { map, new NodeOnboardStep { OnboardStepName = "play", UniqueOnboardStepNumber = 1, IsTrackable = true } },
            new Stagenode("Spent boost")
            {
                new PowerupPurchaseOnboard { Id = "spent_boost", Registers = [new("Purchase", 1)], LastLevel = LastBoost, PreviousOnboard = map },
                new EmptySocketOnboardStep { OnboardStepName = "socket", UniqueOnboardStepNumber = 1, IsTrackable = true },
            },
            new Stagenode("New skin")
            {
                new StoneOnboard { Id = "new_skin", Registers = [new("Style", 1)], LastLevel = SecondSkin },
                steps.CosmeticsButtonStep, new NewSkinTabOnboardStep(), new NewSkinOnboardStep(),
            },
            new Stagenode("Hand") { new OnboardingDisplay() }.Fill(),
        }.Fill();
        // Before a match it points into a popup.
        node.Order = 3;
        return node;
    }
}
