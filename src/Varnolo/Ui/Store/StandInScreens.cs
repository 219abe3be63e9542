using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <inheritdoc cref="IStandInScreens"/>
public sealed class StandInScreens() : BaseService(autoInitialize: false), IStandInScreens
{
    private static readonly TimeSpan AdvertLength = TimeSpan.FromSeconds(5);

    public Task<StoreAnswer> AskToBuy(StoreProduct product) => Show<StoreAnswer>(StoreAnswer.Cancel, answer => new("TEST STORE")
    {
        Body =
        [
            new Paragraph($"{product.Title} for {product.PriceText}. This is a test: no money is taken."),
            new SideButton("DECLINE", () => answer(StoreAnswer.Decline)),
            new SideButton("PAY LATER", () => answer(StoreAnswer.Slow)),
        ],
        Main = new PriceButton(Price.Money(product.PriceText), () => answer(StoreAnswer.Buy), isMain: true),
        Close = () => answer(StoreAnswer.Cancel),
    });

    public Task<AdOutcome> ShowAdvert(AdType type) => Show<AdOutcome>(AdOutcome.Skipped, answer => new("TEST ADVERT")
    {
        Hero = Signs.Film,
        Body =
        [
            new Paragraph(type == AdType.Rewarded ? "Here somebody would praise his wares. Stay until the end for your reward." : "Here somebody would praise his wares."),
            new Countdown(AdvertLength) { Ended = () => answer(AdOutcome.Completed) },
        ],
        Second = new SideButton("SKIP", () => answer(AdOutcome.Skipped)),
    });

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Covers everything until there is an answer.</summary>
    /// <param name="escape">The answer of who leaves by Escape.</param>
    private static Task<T> Show<T>(T escape, Func<Action<T>, PopupFrame> build)
    {
        var (answer, motion) = (new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously), new ClipPlayer(Motions.Popup));
        var screen = new Stagenode("Stand-in") { Order = int.MaxValue }.Fill();
        screen.Add(new Curtain { Raised = () => motion.Play() });
        screen.Add(new WayOut(() => Leave(escape)));
        screen.Add(new Stagenode("Shade") { new Picture(SlabArt.Shade) { CatchesInput = true } }.Fill());
        screen.Add(new Stagenode("Content") { new Group { Alpha = 0 }, motion, build(Leave) }.Fill());
        Stage.Current.Scenes.Persistent.Add(screen);
        return answer.Task;

        void Leave(T how)
        {
            if (answer.TrySetResult(how)) screen.Destroy();
        }
    }

    private sealed class WayOut(Action leave) : Stagelet, IBackTarget
    {
        public bool GoBack()
        {
            leave();
            return true;
        }
    }
}
