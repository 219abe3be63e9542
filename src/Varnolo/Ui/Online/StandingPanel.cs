/*
 * Lays out a panel that shows the step LeagueStanding finds for a trophy count. The count is
 * passed to the constructor and nothing here changes it, so a new count needs a new panel. Build
 * derives the step once and takes the badge, name, progress bar and remaining distance from it,
 * which keeps them consistent.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The player's league with its badge, their trophies and the progress to the next step.</summary>
/// <param name="clicked">Opens the list of all steps.</param>
internal sealed class StandingPanel(int trophies, Action? clicked = null) : Widget
{
    public override Vector2 PreferredSize => new(Grid.Width, 360);

    protected override void Build()
    {
        var step = LeagueStanding.Of(trophies);
        Node.Add(new RtlLayout());
        Node.Add(new Picture(SlabArt.Slab(ColorScheme.Hero, 64, 16)));
        // Without a callback no button is added, so the panel is display only.
        if (clicked != null) Node.Add(new Button(clicked));
        Node.Add(new Stagenode("Light", Rect.Around(-320, 10, 460, 460)) { new Picture(HaloArt.Glow) { Color = Color.Hex(0xB79BFF, .34f) } });
        Node.Add(new Stagenode("Badge", Rect.Around(-320, 4, 290, 290)) { new Picture(LeagueArt.Badge(step.Number)) });
        Node.Add(new Stagenode("League", Rect.Around(150, 104, 620, 88))
        {
            new Label(LeagueStanding.NameOf(step.Number), Typography.Bold(FontSize.Title)) { Align = TextAlign.Left, Fit = TextFit.Shrink },
        });
        Node.Add(new Stagenode("Cup", Rect.Around(-116, 12, 84, 84)) { new Picture(LeagueArt.Trophy) });
        // The left edge is 200 - 500 / 2 = -50, which leaves 24 units after the cup, whose right
        // edge is -116 + 42 = -74.
        Node.Add(new Stagenode("Trophies", Rect.Around(200, 12, 500, 96))
        {
            new Label(CombinedText.Number(trophies), Typography.Bold(FontSize.Action)) { Align = TextAlign.Left },
        });
        Node.Add(new ProgressBar(step.Goal, step.Value) { Text = step.IsLast ? Phrases.LeagueTop : null }.In(Rect.Around(150, -76, 620, 72)));
        // The last step has nothing to count down to. On other steps, a goal of 400 and a value of
        // 150 would announce 250.
        if (!step.IsLast)
            Node.Add(new Stagenode("Next", Rect.Around(150, -136, 620, 44))
            {
                new Label(Phrases.LeagueNext(step.Goal - step.Value), Typography.Caption) { Fit = TextFit.Shrink },
            });
    }
}
