/*
 * Maps old names for the pause menu, animations, pages, transitions and method intercepts to
 * current members of the interface toolkit. Several old names may lead to one member, such as
 * Clear and Stop on an animation. Others look alike but do different things, such as SetPage and
 * SetCurrentPage. Blocks whose receiver has no parameter name add static members, which are called
 * on the type itself.
 */
using System.Numerics;
using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Motion;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Toolkit.Utilities;
using Colors = Varnolo.Ui.Toolkit.Effects.ColorProfile.Colors;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(Pause pause)
    {
        internal void TogglePause() => pause.ToggleDropDownMenu();
        // Pausing and resuming act through the drop-down menu; no clock is touched here.
        internal void PauseGame() => pause.ShowDropDownMenu();
        internal void ResumeGame() => pause.CloseDropDownMenu();
        internal void OnEventTapQuitGame() => pause.GiveUp();
    }

    /// <summary>
    /// Reads like a question but calls TryUnlockWithShard, so a call may change what the player has
    /// unlocked.
    /// </summary>
    extension(StonesLockerDisplay) { internal static bool ShardsUnlocked(PlayerProfile player) => StonesLockerDisplay.TryUnlockWithShard(player); }
    extension(AvatarSetupOnboardManager popup) { public void OnGenderSelected() => popup.OnFaceSelected(); }

    extension(Animatable animatable)
    {
        public void Clear() => animatable.SetFirstFrame();
        public void Clear(Clip? clip) => animatable.SetFirstFrame(clip);
        // Goes back to the first frame, exactly as Clear does, rather than freezing on the current
        // one.
        public void Stop() => animatable.SetFirstFrame();
    }

    extension(ColorProfileAssign assign)
    {
        public Colors Color { get => assign.Entry; set => assign.Entry = value; }
        public void AssignFontMaterial(TextStyle material) => assign.AssignTextStyle(material);
    }

    extension(Mover mover)
    {
        public void SetMovement(Movement movement) => mover.Movement = movement;
        public Callback MoveToLocal(Vector2 position, TransformStateAffect affect) => mover.MoveToLocal(position);
    }

    extension(TimeControl control) { internal void AppendTimeControlSubjects(Stagenode node) => control.ApplyScaleTo(node); }

    extension(Book book)
    {
        // Calls SwitchOnOnly, whereas SetCurrentPage assigns the CurrentPage property. Don't merge
        // the two.
        public void SetPage(Page page) => book.SwitchOnOnly(page);
        public void SetCurrentPage(Page page) => book.CurrentPage = page;
        public IReadOnlyList<Page> FindPages() => book.GetPages();
        public List<Book> GetBooks(bool relevant) => book.GetScreenBooks();
    }

    extension(Page page)
    {
        // Switches off the page's node and calls none of the Report methods below.
        public void Deactivate() => page.Node.Active = false;
        // Passes the fixed text "Page", the name of the type, not of this particular page.
        public void PageShown() => page.OnPageShown.Raise(nameof(Page));
        // Begin names belong to opening and End names to leaving; Start and Finish mark the two
        // ends of each phase. The sequence is opening, opened, leaving, left.
        public void TriggerPageBeginStartListeners() => page.ReportOpening();
        public void TriggerPageBeginFinishListeners() => page.ReportOpened();
        public void TriggerPageEndStartListeners() => page.ReportLeaving();
        public void TriggerPageEndFinishListeners() => page.ReportLeft();
    }

    extension(Transition transition)
    {
        public Page? CurrentPage => transition.OpenedPage;
        public Page? TargetPage => transition.LeftPage;
        public void SetReverse(bool reverse) => transition.IsReversed = reverse;
    }

    extension(TransitionStagemold template)
    {
        internal Stagenode CurrentPanelHost => template.StartHost;
        internal Stagenode TargetPanelHost => template.EndHost;
    }

    extension(PopupDisplay popup) { public void OnQuitGame() => popup.Close(); }
    extension(Ui.Toolkit.Utilities.Path path) { internal float GetLength() => path.CalculateLength(); }
    extension<T>(CustomScrollable.Interpolator<T> values) { internal float GetAlpha(float progress) => values.GetFraction(progress); }

    extension(Intercept)
    {
        // Creates an intercept without setting a Replacement.
        internal static Intercept Method(Delegate method) => new(method);
        // The first delegate is the method to intercept, the second its replacement. Both have the
        // type Delegate, so swapped arguments still compile. Replacement is assigned after the
        // constructor has finished, so the constructor can't rely on it.
        internal static Intercept ReplaceMethod(Delegate methodToIntercept, Delegate interceptingMethod) =>
            new(methodToIntercept) { Replacement = interceptingMethod };
    }
}
