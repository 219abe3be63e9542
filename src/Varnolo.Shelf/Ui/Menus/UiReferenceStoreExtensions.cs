using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

internal static class UiReferenceStoreExtensions
{
    extension(IUiReferenceStore store)
    {
        /// <summary>The node of the map, or null if there is no map.</summary>
        public Stagenode? SagaMapTransform => Find(store, GameMenu.Saga);

        /// <summary>The node of the store, or null if there is no store.</summary>
        public Stagenode? StoreTransform => Find(store, GameMenu.Store);

        /// <summary>The node of the collection or wardrobe, or null if there is neither.</summary>
        public Stagenode? LooksTransform => Find(store, GameMenu.Customization) ?? Find(store, GameMenu.Collection);
    }

    private static Stagenode? Find(IUiReferenceStore store, GameMenu menu)
    {
        var found = store.UIController.Node.AllBelow<IView<GameMenu>>().FirstOrDefault(view => view.ViewType == menu);
        return (found as View)?.Node;
    }
}
