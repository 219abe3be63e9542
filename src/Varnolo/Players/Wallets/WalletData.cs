using Varnolo.Save;

namespace Varnolo.Players.Wallets;

/// <summary>The wallet in its current or its older format.</summary>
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

    /// <summary>Returns all items. If several have the same ID, callers use the first one.</summary>
    public List<WalletItem> GetAllWalletItems() => [.. CurrencyItems, .. CosmeticItems, .. GenericItems];

    /// <summary>Adds the item to the list for its kind, even if the ID already exists. Items without an ID are ignored.</summary>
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
