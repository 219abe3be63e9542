/*
 * Drives one announcer inside a headless host and records the type of each banner as it is
 * announced. The test lets time pass in short runs, so the recorded list shows both the order of
 * the banners and how many have appeared by then. One list serves the whole test, so later checks
 * include the earlier banners.
 */
using Stagix;
using Varnolo.Boards.Announcements;
using Varnolo.LegacyBoard.Displays;

namespace Varnolo.Tests.LegacyBoard;

public class AnnouncerTests
{
    [Fact]
    public void Banners_appear_one_by_one_and_the_match_waits_for_long_ones()
    {
        using var host = new HeadlessHost();
        var announcer = new AnnouncerHUDManager();
        var announced = new List<AnnouncementType>();
        announcer.OnAnnounce += announcement => announced.Add(announcement.Display.AnnouncementType);
        host.Stage.Scenes.Show("Test", announcer.Build());
        host.Step(2);
        announcer.Show(AnnouncementType.Capture);
        announcer.ShowText(CombinedText.Untranslated("Well done"));
        host.Run(.5f);
        Assert.Equal([AnnouncementType.Capture], announced);
        Assert.False(announcer.MustBeRead);

        announcer.AnnounceRound(1, "Enna", 1, 0);
        Assert.True(announcer.MustBeRead);
        host.Run(2);
        // The text banner that was still waiting comes first and is recorded as ExtraMove; the
        // round banner follows it.
        Assert.Equal([AnnouncementType.Capture, AnnouncementType.ExtraMove, AnnouncementType.Round], announced);
        host.Run(2);
        Assert.False(announcer.MustBeRead);

        // After clearing, nothing is announced in the next game.
        announcer.Show(AnnouncementType.Capture);
        announcer.Clear();
        host.Run(1);
        // The count is still the three banners from before, so the cleared capture was dropped.
        Assert.Equal(3, announced.Count);
    }
}
