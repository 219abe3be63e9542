using Stagix;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Match;
using Varnolo.Ui.Match.Boosts;
using Varnolo.Ui.Online;
using Varnolo.Ui.Widgets;

namespace Varnolo.Debug.Qa;

/// <summary>Attaches the QA scripts to elements of the game, so that the game's own screens don't depend on them.</summary>
internal static class QaScriptAttacher
{
    /// <summary>Each function returns the script for a component, or null.</summary>
    private static readonly Func<Stagelet, QAScript?>[] ScriptFactories =
    [
        static component => component is Counter { Node.Parent: { } row } && row.Get<Wallet>() != null
            ? row.Children.IndexOf(component.Node) switch
            {
                0 => new CurrencyQAScript(WalletConst.GemID, 10),
                1 => new LivesQA(),
                2 => new CurrencyQAScript(WalletConst.CoinID, 100),
                _ => null,
            }
            : null,
        static component => component is BoostTouchable { IsOpponentBoost: false } boost ? new PowerupQAScript(boost.Kind) : null,
        static component => component is BoardMenu ? new VictoryQAScript() : null,
        static component => component is LegacyBoard.Board ? new PointRankQAScript() : null,
        static component => component is PvPMenu ? new QAStartPvP() : null,
    ];

    /// <summary>Attaches scripts to all elements on the stage that don't have one yet.</summary>
    public static void AttachScripts(Stage stage)
    {
        foreach (var component in stage.Scenes.All.SelectMany(static scene => scene.Roots)
                .SelectMany(static root => root.AllBelow<Stagelet>())
                .Where(static component => component is Counter or BoostTouchable or BoardMenu or LegacyBoard.Board or PvPMenu)
                .ToArray())
        {
            if (component.Node.Get<QAScript>() != null) continue;
            if (ScriptFactories.Select(create => create(component)).FirstOrDefault(static script => script != null) is { } script) component.Node.Add(script);
        }
    }

    private static int IndexOf(this IReadOnlyList<Stagenode> nodes, Stagenode node)
    {
        for (var i = 0; i < nodes.Count; i++)
            if (nodes[i] == node) return i;
        return -1;
    }
}
