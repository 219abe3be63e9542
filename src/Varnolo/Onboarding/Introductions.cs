using Stagix;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus;

namespace Varnolo.Onboarding;

/// <summary>
/// The tutorials in the menus, in which a hand points at buttons. Each has its own group of marks,
/// because a mark also counts for all earlier ones in its group.
/// </summary>
public static class Introductions
{
    /// <summary>
    /// The first level that is started from the map, and the last ones at which the tutorials about boosts and skins are shown.
    /// </summary>
    private const int FirstLevelOnMap = 7, LastBoostLevel = 40, LastSkinLevel = 39;

    /// <param name="screens">The screens with the elements that it points at.</param>
    public static Stagenode Build(Stagenode screens, IUiReferenceStore steps)
    {
        var map = new MapNodeOnboard { Id = "map", Registers = [new("Main", 1)], Level = FirstLevelOnMap, LastLevel = FirstLevelOnMap };
        var node = new Stagenode("Introductions")
        {
            new OnboardingManager { GameUI = screens },
            new Stagenode("Map") { map, new NodeOnboardStep { OnboardStepName = "play", UniqueOnboardStepNumber = 1, IsTrackable = true } },
            new Stagenode("Spent boost")
            {
                new PowerupPurchaseOnboard { Id = "spent_boost", Registers = [new("Purchase", 1)], LastLevel = LastBoostLevel, PreviousOnboard = map },
                new EmptySocketOnboardStep { OnboardStepName = "socket", UniqueOnboardStepNumber = 1, IsTrackable = true },
            },
            new Stagenode("New skin")
            {
                new StoneOnboard { Id = "new_skin", Registers = [new("Style", 1)], LastLevel = LastSkinLevel },
                steps.CosmeticsButtonStep, new NewSkinTabOnboardStep(), new NewSkinOnboardStep(),
            },
            new Stagenode("Hand") { new OnboardingDisplay() }.Fill(),
        }.Fill();
        // It must be above the popups, because it points into one before a match.
        node.Order = 3;
        return node;
    }
}
