using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus;

namespace Varnolo.Onboarding;

/// <summary>The menu tutorials, in which a hand points at buttons.</summary>
public static class Introductions
{
    /// <summary>The first level that players start from the map, and the last levels at which the boost and skin tutorials are shown.</summary>
    private const int FirstLevelOnMap = 7, LastBoostLevel = 40, LastSkinLevel = 39;

    /// <summary>Builds the tutorials. The names and numbers of their steps are used in analytics.</summary>
    /// <param name="screens">The screens with the elements that the tutorials point at.</param>
    public static Stagenode Build(Stagenode screens, IUiReferenceStore steps)
    {
        var map = new MapNodeOnboard { Id = "map", Registers = [CompletionMark("Main")], Level = FirstLevelOnMap, LastLevel = FirstLevelOnMap };
        var node = new Stagenode("Introductions")
        {
            new OnboardingManager { GameUI = screens },
            new Stagenode("Map") { map, new NodeOnboardStep { OnboardStepName = "play", UniqueOnboardStepNumber = 1, IsTrackable = true } },
            new Stagenode("Spent boost")
            {
                new PowerupPurchaseOnboard { Id = "spent_boost", Registers = [CompletionMark("Purchase")], LastLevel = LastBoostLevel, PreviousOnboard = map },
                new EmptySocketOnboardStep { OnboardStepName = "socket", UniqueOnboardStepNumber = 1, IsTrackable = true },
            },
            new Stagenode("New skin")
            {
                new StoneOnboard { Id = "new_skin", Registers = [CompletionMark("Style")], LastLevel = LastSkinLevel },
                steps.CosmeticsButtonStep, new NewSkinTabOnboardStep(), new NewSkinOnboardStep(),
            },
            new Stagenode("Hand") { new OnboardingDisplay() }.Fill(),
        }.Fill();
        // Draw the hand above popups, because it also points at buttons in the popup before a match.
        node.Order = 3;
        return node;
    }

    /// <summary>
    /// Returns the mark that is saved when the player has completed a tutorial. Each tutorial has a group of its own, because completing one also completes
    /// those with lower numbers in its group.
    /// </summary>
    private static OnboardRegister CompletionMark(string group) => new(group, 1);
}
