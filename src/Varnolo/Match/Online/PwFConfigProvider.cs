using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

internal sealed class PlayWithFriendsConfigData : IValidatedConfigData
{
    [JsonProperty("roomTimeOutDurationSeconds")] public float RoomTimeOut { get; init; }
    [JsonProperty("joinTimeOutDurationSeconds")] public float JoinTimeOut { get; init; }
    [JsonProperty("roomCodeCharLimit")] public int RoomCodeCharLimit { get; init; }
    [JsonProperty("numberOfFreeRoomGenerations")] public int NumberOfFreeRoomGenerations { get; init; }
    [JsonProperty("freeRoomGenerationCooldownHours")] public int FreeRoomGenerationCooldownHours { get; init; }

    /// <summary>How to pay for rooms when no free ones are left: the name of an <see cref="Players.Wallets.InGameSpendMethod"/>.</summary>
    [JsonProperty("paymentMethod")] public string PaymentMethod { get; init; } = "";

    /// <summary>The price of a room, in gems.</summary>
    [JsonProperty("paymentAmount")] public int PaymentAmount { get; init; }

    /// <summary>Whether players can open and join rooms. Otherwise, rooms close at once, or codes can't be entered.</summary>
    public bool ValidateData() => RoomTimeOut > 0 && JoinTimeOut > 0 && RoomCodeCharLimit == MatchQueue.RoomCodeLength;
}

/// <summary>The settings for matches with friends.</summary>
public interface IPwFConfigProvider : IService
{
    /// <summary>How long a room waits for the friend, in seconds.</summary>
    float RoomTimeOut { get; }

    /// <summary>How long joining a room may take, in seconds.</summary>
    float JoinTimeOut { get; }

    int RoomCodeCharLimit { get; }
    int NumberOfFreeRoomGenerations { get; }

    /// <summary>The number of hours after which the player gets one free room back.</summary>
    int FreeRoomGenerationCooldownHours { get; }

    /// <inheritdoc cref="PlayWithFriendsConfigData.PaymentMethod"/>
    string PaymentMethod { get; }

    /// <inheritdoc cref="PlayWithFriendsConfigData.PaymentAmount"/>
    int PaymentAmount { get; }
}

internal sealed class PwFConfigProvider : RemoteConfig<PwFConfigProvider, PlayWithFriendsConfigData>, IPwFConfigProvider
{
    private PwFConfigProvider() { }

    public float RoomTimeOut => Data.RoomTimeOut;
    public float JoinTimeOut => Data.JoinTimeOut;
    public int RoomCodeCharLimit => Data.RoomCodeCharLimit;
    public int NumberOfFreeRoomGenerations => Data.NumberOfFreeRoomGenerations;
    public int FreeRoomGenerationCooldownHours => Data.FreeRoomGenerationCooldownHours;
    public string PaymentMethod => Data.PaymentMethod;
    public int PaymentAmount => Data.PaymentAmount;

    protected override string DataPath => "Data/PlayWithFriends";
    protected override string RemoteConfigPath => "playWithFriends";
}
