using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

internal static class PlaceBarExtensions
{
    extension(PlaceBar)
    {
        /// <summary>Returns a bar with all buttons, to show screens without the rest of the game. The button with this name is raised.</summary>
        public static Stagenode ShowAll(CombinedText current)
        {
            NavigationPlace[] places =
            [
                new(Phrases.PlaceShop, MenuIcons.Shop),
                new(Phrases.PlaceStyle, MenuIcons.Style),
                new(Phrases.PlaceMap, MenuIcons.Map),
                new(Phrases.PlaceBoosts, MenuIcons.Bolt),
                new(Phrases.PlaceDuel, MenuIcons.Duel),
                new(Phrases.PlaceFriends, MenuIcons.Friends),
            ];
            foreach (var place in places) place.Activate(place.Name.Equals(current));
            return new PlaceBar([.. places]).AtBottom();
        }
    }
}
