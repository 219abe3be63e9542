using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// One to six rewards in one or two rows, which popups in wide windows show side by side. The rewards pop up one after another, each with a slightly higher
/// note.
/// </summary>
public sealed class RewardSlots(params IReadOnlyList<Reward> rewards) : Widget
{
    private const int MaxInARow = 3;
    private const float Gap = Grid.Gap, Height = 208, StepSeconds = .12f;

    private readonly Noise _noise = new(UiSounds.Reward);
    private readonly List<Stagenode> _rewardNodes = [];
    private Stageroutine? _popUpRoutine;

    /// <summary>On a card, the rewards have a fixed size. In a popup, they determine its size.</summary>
    private bool _isOnCard;

    /// <summary>Whether the rewards pop up when the widget appears. Otherwise they are visible from the beginning.</summary>
    public bool PopsUp { get; init; } = true;

    /// <summary>The number of rewards in a row. A wide card, such as a bundle's, has room for five.</summary>
    public int Columns { get; init; } = rewards.Count == 4 ? 2 : Math.Clamp(rewards.Count, 1, MaxInARow);

    public override Vector2 PreferredSize => default;

    private int Rows => (rewards.Count + Columns - 1) / Columns;

    /// <summary>Shows the rewards one after another and calls back when all are visible.</summary>
    public void PopUp(Action? ended = null)
    {
        _popUpRoutine?.Stop();
        _popUpRoutine = StartRoutine(Show(ended));
    }

    protected override void Build()
    {
        _isOnCard = Node.Size.Y > 0;
        var area = _isOnCard ? Node.Size : new(PopupFrame.ContentWidth, Rows * (Height + Gap) - Gap);
        var height = (area.Y - (Rows - 1) * Gap) / Rows;
        var width = Math.Min((area.X - (Columns - 1) * Gap) / Columns, height * 1.6f);
        Node.Add(new ColumnGroup { Spacing = Gap, Gap = Gap, MaxHeight = _isOnCard ? float.MaxValue : 0 });
        foreach (var row in rewards.Chunk(Columns)) Node.Add(BuildRow(row, width, height));
        Node.Add(new RtlLayout());
        if (PopsUp) PopUp();
    }

    private Stagenode BuildRow(Reward[] row, float width, float height) => new("Row", Rect.Around(0, 0, row.Length * (width + Gap) - Gap, height))
    {
        row.Select((reward, i) => BuildSlot(reward, Rect.Around((i - (row.Length - 1) / 2f) * (width + Gap), 0, width, height))), new RtlLayout(),
    };

    private Stagenode BuildSlot(Reward reward, Rect area)
    {
        var pictureSize = Math.Min(area.Width * .7f, area.Height * .56f);
        // Cards are too narrow for a margin beside long names.
        var amountWidth = area.Width - (_isOnCard ? 8 : 24);
        var node = new Stagenode("Thing")
        {
            new ClipPlayer(Motions.Pop),
            new Stagenode("Picture", Rect.Around(0, reward.Amount.IsEmpty ? 0 : area.Height * .14f, pictureSize, pictureSize))
            {
                new Picture(reward.Picture), new Badge { Count = reward.Count }.OnCorner(pictureSize * .44f),
            },
            new Stagenode("Amount", Rect.Around(0, area.Height * -.31f, amountWidth, FontSize.Line * 1.2f))
            {
                new Label(reward.Amount, Typography.Plain with { Size = Math.Min(FontSize.Line, area.Height / 4) }) { Fit = TextFit.Shrink },
            },
        };
        _rewardNodes.Add(node);
        return new("Slot", area) { new Picture(SlabArt.Socket), node.Fill() };
    }

    private IEnumerator Show(Action? ended)
    {
        foreach (var node in _rewardNodes) node.Active = false;
        for (var i = 0; i < _rewardNodes.Count; i++)
        {
            yield return Wait.RealSeconds(StepSeconds);
            _rewardNodes[i].Active = true;
            _rewardNodes[i].Get<ClipPlayer>()!.Play();
            _noise.Pitch = Notes.Climb(i);
            _noise.Play();
        }
        yield return Wait.RealSeconds(Motions.Pop.Duration);
        ended?.Invoke();
    }
}
