using Varnolo.Save;

namespace Varnolo.Players.Wallets;

/// <summary>A wallet, whichever of its two forms.</summary>
public interface IWalletData;

/// <summary>The wallet as it is saved.</summary>
public sealed class WalletData : SaveData, IWalletData
{
    public WalletData(List<CurrencyWallet>? currencyItems = null, List<CosmeticWallet>? cosmeticItems = null, List<WalletItem>? genericItems = null)
    {
        CurrencyItems = currencyItems ?? [];
        CosmeticItems = cosmeticItems ?? [];
        GenericItems = genericItems ?? [];
        MarkAsDirty();
    }

    public List<CurrencyWallet> CurrencyItems { get; }
    public List<CosmeticWallet> CosmeticItems { get; }
    public List<WalletItem> GenericItems { get; }

    /// <summary>In the order in which an id is looked for.</summary>
    public List<WalletItem> GetAllWalletItems() => [.. CurrencyItems, .. CosmeticItems, .. GenericItems];

    /// <summary>Files the item by its kind, also when the id is there already. One without an id is ignored.</summary>
    public void AddWalletItem(WalletItem? item)
    {
        if (string.IsNullOrEmpty(item?.Id)) return;
        switch (item)
        {
            case CurrencyWallet currency:
                CurrencyItems.Add(currency);
                break;
            case CosmeticWallet cosmetic:
                CosmeticItems.Add(cosmetic);
                break;
            default:
                GenericItems.Add(item);
                break;
        }
        MarkAsDirty();
    }
}
