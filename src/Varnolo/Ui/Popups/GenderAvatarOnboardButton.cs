using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>A face that new players can choose. The selected one smiles, and shows the colours that the player picks.</summary>
internal sealed class GenderAvatarOnboardButton(Outfit originalOutfit) : Widget, SelectableDisplay.Selectable
{
    private readonly Picture _face = new();
    private SelectableDisplay? _selection;
    private Outfit? _recolouredOutfit;

    /// <summary>Raised when the player selects this face.</summary>
    public event Action? FaceSelected;

    /// <summary>The outfit that the player gets with this face.</summary>
    public Outfit Outfit => _recolouredOutfit ?? originalOutfit;

    /// <summary>Whether this face is selected when it appears.</summary>
    public bool IsChosenInitially { get; init; }

    public bool IsChosen => _selection?.Selected == true;

    public override Vector2 PreferredSize => new(208);

    public bool IsSelectable() => true;

    /// <summary>Restores the face's own colours, discarding any that the player has picked.</summary>
    public void OnSelect()
    {
        _recolouredOutfit = null;
        FaceSelected?.Invoke();
    }

    public void OnDisplaySelect() => ShowFace();

    public void Recolour(string trait, Color color)
    {
        _recolouredOutfit = Outfit.With(trait, color);
        ShowFace();
    }

    protected override void Build()
    {
        Node.Add(_face);
        // The button only animates the press. The selection handles the tap.
        Node.Add(new Button());
        _selection = new SelectableDisplay { SelectionGroup = Node.Parent! };
        Node.Add(_selection);
        if (IsChosenInitially) _selection.Select(notifySelectable: false);
        else ShowFace();
    }

    private void ShowFace() => _face.Sprite = IsChosen
        ? StaticAvatars.Portrait(Outfit, Palette.Sun, Mood.Delighted)
        : StaticAvatars.Portrait(originalOutfit, Palette.Player, Mood.Friendly);
}
