using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Economy.Cosmetics;
using Varnolo.Players.Wallets;

namespace Varnolo.Ui.Menus.Collection;

/// <summary>The boards, each with the stones that the player uses.</summary>
internal sealed class BoardCosmeticsView()
    : BaseCosmeticsView<BoardCosmeticCollectible>(CollectionView.Board, AssetRegistry.BoardCosmeticOptions)
{
    protected override Sprite GetPreviewImage(string id) => SkinPictures.Board(BoardLook.Find(id), StoneSet.Find(GetEquippedID(WalletConst.StoneCosmeticID)));
}

/// <summary>The stones, in a pit of the board that the player uses.</summary>
internal sealed class StonesCosmeticsView()
    : BaseCosmeticsView<StoneCosmeticCollectible>(CollectionView.Stones, AssetRegistry.StoneCosmeticOptions)
{
    protected override Sprite GetPreviewImage(string id) => SkinPictures.Handful(BoardLook.Find(GetEquippedID(WalletConst.BoardCosmeticID)), StoneSet.Find(id));
}
