using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Tests.Save;

sealed class WalletRecord : SaveData
{
    public List<FirestoreCurrencyWalletItem> CurrencyItems { get; set; } = [];
}

/// <summary>A wallet that holds gems and nothing else. Who has more of them has come further.</summary>
sealed class TestWallet() : BaseCloudSaveDataProvider<WalletRecord>(autoInitialize: true), ISaveConverter, INewUserWallet, IProgressGauge
{
    public SaveProgress Progress => new(Gems, Stars: 0);

    public override string DataFieldName => Constants.WalletData;

    public int Gems
    {
        get => _data!.CurrencyItems.Find(item => item.Id == "gem")?.Amount ?? -1;
        set
        {
            _data!.CurrencyItems = [new() { Id = "gem", Amount = value, Type = "currency" }];
            MarkAsDirty();
            Saves.ScheduleSave();
        }
    }

    public void InitializeNewUserWallet() => Gems = 0;

    public void ConvertFromSaveGameGameState(string oldSerializedGamesState) => Gems = (int)JObject.Parse(oldSerializedGamesState)["jewels"]!;

    public override object ConvertToCloudFirestore() => new FirestoreWalletData { CurrencyItems = _data!.CurrencyItems };

    public override string SerializeToString() => JsonConvert.SerializeObject(_data);

    public override void DeserializeFromString(string serializedData) => _data = JsonConvert.DeserializeObject<WalletRecord>(serializedData)!;

    protected override Task OnInitializeInternal()
    {
        _data = CreateEmptyData();
        return Task.CompletedTask;
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.WalletData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        _data = new() { CurrencyItems = ((FirestoreWalletData)fieldData).CurrencyItems };
        return ConversionResult.Success();
    }

    protected override WalletRecord CreateEmptyData() => new();
}
