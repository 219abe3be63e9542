using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>A face that new players can choose. The selected one smiles, and shows the colours that the player picks.</summary>
internal sealed class GenderAvatarOnboardButton(Outfit originalLook) : Widget, SelectableDisplay.Selectable
{
    private readonly Picture _face = new();
    private SelectableDisplay? _selection;
    private bool _isChosenInitially;
    private Outfit? _recolouredLook;

    /// <summary>Raised when the player selects this face.</summary>
    public event Action? GenderSelected;

    /// <summary>The outfit that the player gets with this face.</summary>
    public Outfit Look => _recolouredLook ?? originalLook;

    public bool IsChosen { get => _selection?.Selected ?? _isChosenInitially; init => _isChosenInitially = value; }

    public override Vector2 PreferredSize => new(208);

    public bool IsSelectable() => true;

    /// <summary>Restores the face's own colours, discarding any that the player has picked.</summary>
    public void OnSelect()
    {
        _recolouredLook = null;
        GenderSelected?.Invoke();
    }

    public void OnDisplaySelect() => _face.Sprite = IsChosen
        ? StaticAvatars.Portrait(Look, Palette.Sun, Mood.Delighted)
        : StaticAvatars.Portrait(originalLook, Palette.Player, Mood.Friendly);

    public void Recolour(string trait, Color color)
    {
        _recolouredLook = Look.With(trait, color);
        OnDisplaySelect();
    }

    protected override void Build()
    {
        _selection = new() { SelectionGroup = Node.Parent! };
        Node.Add(_face);
        Node.Add(new Button());
        Node.Add(_selection);
        if (_isChosenInitially) _selection.VisualSelect();
        else OnDisplaySelect();
    }
}
