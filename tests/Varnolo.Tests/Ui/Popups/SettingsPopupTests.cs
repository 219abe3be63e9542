/*
 * Drives the consent question, messages, adverts and the settings popup with simulated taps in a
 * SettingsScene. Several tests are about timing: a tap made too soon after a screen opens must not
 * answer it, and one made too soon after it closes must not reach the page behind it. A SideButton
 * on the stage serves as the sign that the question is open, and a Cover that counts clicks stands
 * for the page behind. The last test connects a real PopupViewController and has to update it by
 * hand.
 */
using System.Numerics;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tests.Settings;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Popups;

public class SettingsPopupTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Declining_withdraws_consent_but_closing_the_question_keeps_it(bool isAnswered)
    {
        using var log = new ErrorLog();
        using var scene = new SettingsScene("");
        var consent = scene.Registry.GetService<IUserConsent>()!;
        consent.IsGiven = true;
        var consentFlow = scene.Manager.GameSettings.LoadAndShowCmpFlow();
        scene.Host.Run(1);
        // The side button declines and withdraws the consent given above. Going back only closes
        // the question, so the consent stays as it was.
        if (isAnswered) scene.Host.Tap(scene.Host.Stage.Scenes.FindFirst<SideButton>()!.Node);
        else scene.Host.Stage.Input.GoBack();
        scene.Host.Run(1);
        // The limit makes the test fail instead of hanging if the flow never completes.
        await consentFlow.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken);
        Assert.Equal(!isAnswered, consent.IsGiven);
        Assert.Null(scene.Host.Stage.Scenes.FindFirst<SideButton>());
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void A_player_who_keeps_tapping_does_not_answer_a_question_that_opens()
    {
        using var scene = new SettingsScene("");
        scene.Manager.GameSettings.LoadAndShowCmpFlow();
        for (var taps = 0; taps < 7; taps++)
        {
            // The taps come at .2, .4, .6, .8, 1, 1.5 and 2 seconds. If one of them closed the
            // question, the next lookup would find no button and throw.
            scene.Host.Run(taps < 5 ? .2f : .5f);
            scene.Host.Tap(scene.Host.Stage.Scenes.FindFirst<SideButton>()!.Node);
        }
        Assert.NotNull(scene.Host.Stage.Scenes.FindFirst<SideButton>());
    }

    [Fact]
    public void A_question_can_be_answered_with_a_second_tap_if_the_first_one_was_too_early()
    {
        using var scene = new SettingsScene("");
        var firstQuestion = scene.Manager.GameSettings.LoadAndShowCmpFlow();
        TapAnswer(after: 1);
        scene.Host.Await(() => firstQuestion.IsCompleted);
        scene.Host.Run(1);
        scene.Manager.GameSettings.LoadAndShowCmpFlow();
        // This tap comes too early and must leave the question open, or the second call would find
        // no button. The second tap, a full second after opening, answers it.
        TapAnswer(after: .5f);
        TapAnswer(after: .5f);
        scene.Host.Run(.1f);
        Assert.Null(scene.Host.Stage.Scenes.FindFirst<SideButton>());

        void TapAnswer(float after)
        {
            scene.Host.Run(after);
            scene.Host.Tap(scene.Host.Stage.Scenes.FindFirst<SideButton>()!.Node);
        }
    }

    [Fact]
    public void A_double_click_on_an_answer_does_not_hit_what_is_behind_it()
    {
        var clicks = 0;
        var page = new Stagenode("Page") { new Cover(() => clicks++) }.Fill();
        using var scene = new SettingsScene("", page);
        scene.Manager.GameSettings.LoadAndShowCmpFlow();
        scene.Host.Run(1);
        var answer = scene.Host.Stage.Scenes.FindFirst<SideButton>()!.Node;
        // The place is worked out before the tap, because the button is gone afterwards. Tap
        // expects pixels, hence the conversion from world units.
        var place = answer.ToWorld(answer.Rect.Center) * Canvas.PixelsPerUnit;
        scene.Host.Tap(place.X, place.Y);
        scene.Host.Run(.3f);
        // This comes .3 seconds after the answer, at the same place, and must not reach the cover.
        scene.Host.Tap(place.X, place.Y);
        Assert.Equal(0, clicks);
        // Another button works immediately.
        scene.Host.Tap(place.X, place.Y + 200);
        Assert.Equal(1, clicks);
        // Now .5 seconds have passed since the answer, and the same place reaches the cover again.
        scene.Host.Run(.2f);
        scene.Host.Tap(place.X, place.Y);
        Assert.Equal(2, clicks);
    }

    /// <summary>Players tap calmly through messages, and an advert can end just when they want to skip it.</summary>
    [Fact]
    public void Messages_and_adverts_protect_what_is_behind_them()
    {
        var clicks = 0;
        var page = new Stagenode("Page") { new Cover(() => clicks++) }.Fill();
        using var scene = new SettingsScene("", page);
        ThankYouPopup.ShowPopup();
        scene.Host.Run(1);
        var place = FindPlace<MainButton>();
        scene.Host.Tap(place.X, place.Y);
        // A message protects its place for longer than a question does: even 1.4 seconds later the
        // tap must not count. The assertion at the end covers this tap as well as the one after
        // the advert.
        scene.Host.Run(1.4f);
        scene.Host.Tap(place.X, place.Y);

        var advert = StandInScreens.Show(null);
        scene.Host.Run(1);
        place = FindPlace<SideButton>();
        // Only the pointer rests on the button while the advert ends by itself, so there is no
        // earlier tap at this place. Move takes world units, so the conversion to pixels is
        // undone.
        scene.Host.Stage.Input.Move(place / Canvas.PixelsPerUnit);
        scene.Host.Await(() => advert.IsCompleted);
        scene.Host.Tap(place.X, place.Y);
        Assert.Equal(0, clicks);

        Vector2 FindPlace<T>() where T : Stagelet
        {
            var button = scene.Host.Stage.Scenes.FindFirst<T>()!.Node;
            return button.ToWorld(button.Rect.Center) * Canvas.PixelsPerUnit;
        }
    }

    [Fact]
    public void A_tap_switches_the_music_off_and_Escape_closes_the_settings()
    {
        using var log = new ErrorLog();
        var root = new Stagenode("Popups");
        // Build is an iterator, so its body runs only when the scene goes through the nodes. Only
        // after that does the root contain the views that Setup looks for.
        using var scene = new SettingsScene("""{"vibration":false}""", Build());
        var popups = new PopupViewController();
        // Popups and backcasts each get their own controller, both starting at None.
        popups.Setup(
            new(root.AllBelow<IView<PopupMenu>>(), PopupMenu.None), new(root.AllBelow<IView<PopupBackcast>>(), PopupBackcast.None), ViewTransitions.Default);
        scene.Ui.RegisterPopupViewController(popups);
        scene.Ui.ShowPopup(PopupMenu.SettingsPopup);
        Run();

        var popup = root.GetBelow<SettingsPopup>()!;
        var switches = popup.Content!.AllBelow<Switch>().ToArray();
        // There is no switch for vibration, since this device has none, and the game isn't in full-screen mode.
        Assert.Equal([true, true, false, true], switches.Select(static toggle => toggle.IsOn));
        // Index 1 is the music and index 2 full-screen mode. The tap must both silence the music
        // and change the stored settings.
        scene.Host.Tap(switches[1].Node);
        Assert.False(scene.Set("Music").Active);
        Assert.Contains("\"music\":false", scene.Stored);

        // Without a window, full-screen mode is impossible.
        scene.Host.Tap(switches[2].Node);
        // The switch turns on at once and falls back only later, when the mode has not taken
        // effect. Two runs of 90 frames leave time for that.
        Assert.True(switches[2].IsOn);
        Run();
        Run();
        Assert.False(switches[2].IsOn);

        popup.GoBack();
        Run();
        Assert.Equal(PopupMenu.None, popups.CurrentPopup);
        Assert.False(popup.Content!.Active);
        Assert.Empty(log.Errors);

        // The settings need the stage that the scene creates.
        IEnumerable<Stagenode> Build()
        {
            root.Add(new Stagenode("Dark") { new ShowBackcast() });
            root.Add(new Stagenode("Bright") { new HiddenBackcast() });
            root.Add(new Stagenode("Nothing") { new PopupsNone() });
            root.Add(SettingsPopup.Build());
            yield return root;
        }

        void Run()
        {
            // Stepping the stage alone doesn't update the popup controller, so each frame does
            // both.
            for (var i = 0; i < 90; i++)
            {
                scene.Host.Step();
                popups.UpdatePopupController();
            }
        }
    }
}
