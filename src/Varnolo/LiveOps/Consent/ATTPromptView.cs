using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.LiveOps.Consent;

/// <summary>The platform-specific part of asking for permission to track the player (ATT, "App Tracking Transparency").</summary>
internal interface IATTViewModule
{
    /// <summary>Asks for permission if the system has a prompt for that. Returns false if the game must first show its own explanation.</summary>
    bool TryShowATTPrompt();

    /// <summary>Called in every frame in which the game's explanation is visible.</summary>
    void UpdateModule();

    /// <summary>Called when the player has read the game's explanation and taps "Continue".</summary>
    void CustomPromptDismissed();
    void OnUserResponse(bool accepted);

    /// <summary>Replaces the game's explanation with the next prompt, or with none.</summary>
    void ClosePrompt(InitialPrompts next);
}

/// <summary>What all platforms share. By default, there is no permission to ask for, so the explanation isn't needed either.</summary>
internal abstract class BaseATTViewModule(IInitialViewController initialViewController, IATTPromptService promptService) : IATTViewModule
{
    public virtual bool TryShowATTPrompt() => true;

    public virtual void UpdateModule() { }

    public virtual void CustomPromptDismissed() { }

    public void OnUserResponse(bool accepted) => promptService.SetUserPermissionResponse(accepted);

    public void ClosePrompt(InitialPrompts next) => _ = initialViewController.ShowPromptView(next);
}

/// <summary>For platforms that don't require permission. The explanation isn't shown there. If it were, continuing would count as consent.</summary>
internal sealed class DefaultATTViewModule(IInitialViewController initialViewController, IATTPromptService promptService)
    : BaseATTViewModule(initialViewController, promptService)
{
    public override void CustomPromptDismissed()
    {
        OnUserResponse(true);
        ClosePrompt(InitialPrompts.None);
    }
}

/// <summary>Explains the platform's request for permission before it appears. Desktop systems have no such request, so there it stays hidden.</summary>
public sealed partial class ATTPromptView : View, IView<InitialPrompts>
{
    private readonly PopupFrame _frame;
    private readonly Paragraph _text = new(CombinedText.Empty);
    private readonly MainButton _continue = new(Phrases.ButtonContinue);

    [Injected] private partial IATTPromptService PromptService { get; }
    [Injected] private partial IInitialViewController InitialViewController { get; }

    private IATTViewModule _attViewModule = null!;

    public ATTPromptView()
    {
        _continue.Clicked = OnTapContinue;
        _frame = new(CombinedText.Empty) { Body = [_text], Main = _continue };
        Content = _frame;
    }

    public InitialPrompts ViewType => InitialPrompts.ATT;

    public override void Init()
    {
        base.Init();
        _attViewModule = new DefaultATTViewModule(InitialViewController, PromptService);
        PromptService.OnServiceReady += OnServiceTrigger;
        Own(new Subscription(() => PromptService.OnServiceReady -= OnServiceTrigger));
    }

    /// <summary>Fills in the explanation and shows it.</summary>
    public async Task SetupPrompt()
    {
        if (PromptService.GetPromptContent().AttPreprompt is not { } prompt) return;
        _frame.Headline = CombinedText.FromTable(prompt.Header);
        _text.Text = CombinedText.Lines([
            CombinedText.FromTable(prompt.Content.IntroLine),
            .. prompt.Content.Bullets.Select(static bullet => Phrases.TextBullet(CombinedText.FromTable(bullet.Text))),
            CombinedText.Empty,
            CombinedText.FromTable(prompt.SubText),
        ]);
        _continue.Text = CombinedText.FromTable(prompt.ButtonText);
        await InitialViewController.ShowPromptView(InitialPrompts.ATT);
        PromptService.CreateViewOpenedTrackingEvent("native_att_prompt_screen");
    }

    protected override void EnableView()
    {
        base.EnableView();
        PromptService.CreateViewOpenedTrackingEvent("att_preopt_view");
    }

    protected override void UpdateView() => _attViewModule.UpdateModule();

    /// <summary>Asks the player for permission to track them. Never called on desktop systems.</summary>
    private async void OnServiceTrigger()
    {
        var needsExplanation = !_attViewModule.TryShowATTPrompt();
        if (needsExplanation) await SetupPrompt();
        else ContinueWithoutExplanation();
    }

    /// <summary>Continues as if the player had agreed in the explanation.</summary>
    private void ContinueWithoutExplanation()
    {
        _attViewModule.OnUserResponse(true);
        _attViewModule.ClosePrompt(InitialPrompts.None);
    }

    private void OnTapContinue()
    {
        _attViewModule.CustomPromptDismissed();
        PromptService.CreateATTPrePromptContinueClickedTrackingEvent();
    }
}

/// <summary>The empty page that is open while no prompt is.</summary>
public sealed class ATTNoneView : View, IView<InitialPrompts>
{
    public InitialPrompts ViewType => InitialPrompts.None;
}
