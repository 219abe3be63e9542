/*
 * Tests that ThenByGender puts wares made for the look's gender first, then those without a
 * gender, then the rest; the gender is declared on the node that holds the ware's component.
 */
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Tests.Players;

public class GenderTests
{
    [Fact]
    public void A_stock_begins_with_what_is_made_for_the_look()
    {
        var look = new Look();
        look.Equip(Make("body", Gender.Female));
        Ware[] stock = [Make("cap", Gender.Male), Make("scarf", null), Make("tiara", Gender.Female)];
        // The constant key only supplies the ordered sequence that ThenByGender extends.
        Assert.Equal(["tiara", "scarf", "cap"], stock.OrderBy(static _ => 0).ThenByGender(look).Select(static ware => ware.ID));
    }

    private static Ware Make(string id, Gender? gender)
    {
        var piece = new AvatarComponent(id);
        var node = new Stagenode(id) { piece };
        if (gender is { } made) node.Add(new GenderDeclaration(made));
        return new(id) { Stagelet = piece };
    }
}
