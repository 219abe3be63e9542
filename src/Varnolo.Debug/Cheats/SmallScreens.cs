/*
 * Draws four debug screens: two display state that they read from injected services, and two pass
 * typed text to a service. The popup list and the advert data are fetched again in each DrawGUI
 * call, so changes in the game show up at the next draw. The two input screens keep their text and
 * a focus flag in fields between draws, and call their service only in a draw in which the button
 * returns true.
 */
using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Ads;
using Varnolo.Match.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Settings;
using Varnolo.Ui.Navigation;

namespace Varnolo.Debug.Cheats;

/// <summary>Shows the open popup and those that appear after it.</summary>
internal sealed partial class DebugPopupViewController : DebugScreen
{
    [Injected] private partial UIService UIService { get; }

    public override string GetName() => "QA/Popup Order";

    public override void DrawGUI(int width, int height)
    {
        var popups = UIService.PopupOrder;
        if (popups.Count == 0) Gui.Bold("No popup is open or waiting");
        // Numbering starts at 1, so the popup at index 0 is shown as "1.".
        for (var i = 0; i < popups.Count; i++) Gui.Label($"{i + 1}. {popups[i]}");
    }
}

/// <summary>Shows the saved data of the purchase that removes adverts.</summary>
internal sealed partial class DebugScreenNoAds : DebugScreen
{
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial InterstitialAdsBlockerControl AdsBlocker { get; }

    public override string GetName() => "QA/NoAds";

    public override void DrawGUI(int width, int height)
    {
        var saved = SaveGameManager.InterstitialNoAdsData;
        Gui.Bold("No Ads Save Data:");
        Gui.Lines(
            $"Is Ad Block Active: {saved.IsAdBlockActive}",
            $"Purchase Date: {Date(saved.PurchaseDate)}",
            $"Finished Ftue Date: {Date(saved.FinishedFtueDate)}",
            $"Watched First Interstitial: {saved.WatchedFirstInterstitial}");
        // "No Ads" is the name of the purchase, so the last text means that it isn't active.
        if (saved.IsAdBlockActive) Gui.Label($"Time left: {AdsBlocker.GetNoAdsOfferTimeRemaining()}");
        else Gui.Bold("No Ads Data is missing");
    }

    /// <summary>
    /// Ticks outside the range of DateTime would make its constructor throw in the middle of a
    /// draw, so they are clamped first. A value of 0 or less therefore appears as "January 01,
    /// 0001". The invariant culture keeps the month names in English whatever the system's language
    /// is.
    /// </summary>
    private static string Date(long ticks) =>
        new DateTime(Math.Clamp(ticks, 0, DateTime.MaxValue.Ticks)).ToString("MMMM dd, yyyy", CultureInfo.InvariantCulture);
}

/// <summary>Joins a friend's room by its code.</summary>
internal sealed partial class DebugScreenPvpRoomCode : DebugScreen
{
    private const int MaxCharacters = 6;
    private const float SearchSeconds = 60;

    private string _code = "";
    /// <summary>
    /// False only until the first draw, so that the field requests the focus once and not in each
    /// draw.
    /// </summary>
    private bool _hasFocus;

    [Injected] private partial MatchmakingManager Matchmaking { get; }

    public override string GetName() => "QA/PvpRoomCode";

    public override void DrawGUI(int width, int height)
    {
        Gui.Field("Enter Room Code: ", ref _code, 150, MaxCharacters, takesFocus: !_hasFocus);
        _hasFocus = true;
        if (Gui.Button("Find Match with code")) Matchmaking.JoinFriend(_code, SearchSeconds);
    }
}

/// <summary>Shares text in the same way as the game.</summary>
internal sealed partial class DebugScreenNativeShare : DebugScreen
{
    private const int MaxCharacters = 6;

    private string _message = "";
    private bool _hasFocus;

    [Injected] private partial INativeShareService NativeShareService { get; }

    public override string GetName() => "QA/NativeShare";

    public override void DrawGUI(int width, int height)
    {
        Gui.Field("Enter Message: ", ref _message, 150, MaxCharacters, takesFocus: !_hasFocus);
        // Must follow the field, which reads the flag to decide whether to take the focus.
        _hasFocus = true;
        if (Gui.Button("Share Message")) NativeShareService.ShareMessage(_message, "Varnolo");
    }
}
