namespace Varnolo.Ui.Menus.Collection;

internal static class CollectiblesMenuViewExtensions
{
    extension(CollectiblesMenuView menu)
    {
        public void ShowAvatarView() => menu.ShowTab(CollectionView.Avatar);

        public void ShowBoardView() => menu.ShowTab(CollectionView.Board);

        public void ShowStonesView() => menu.ShowTab(CollectionView.Stones);

        /// <summary>Shows that there is a new board.</summary>
        public void ShowBoardCallToAction() => menu.ShowNews(CollectionView.Board);

        /// <summary>Shows that there are new stones.</summary>
        public void ShowStoneCallToAction() => menu.ShowNews(CollectionView.Stones);
    }
}
