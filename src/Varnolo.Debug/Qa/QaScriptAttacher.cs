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
    /// <summary>Attaches scripts to all elements on the stage that don't have one yet.</summary>
    public static void AttachScripts(Stage stage)
    {
        var added = new List<(Stagenode Node, QAScript Script)>();
        foreach (var root in stage.Scenes.All.SelectMany(static scene => scene.Roots))
        {
            foreach (var component in root.AllBelow<Stagelet>())
            {
                var script = CreateScript(component);
                if (script != null) added.Add((component.Node, script));
            }
        }
        foreach (var (node, script) in added)
            if (node.Get<QAScript>() == null) node.Add(script);
    }

    /// <summary>Returns the script for an element of the game, or null if there is none for it.</summary>
    private static QAScript? CreateScript(Stagelet component) => component switch
    {
        Counter counter => CreateCounterScript(counter.Node),
        BoostTouchable { IsOpponentBoost: false } boost => new PowerupQAScript(boost.Kind),
        BoardMenu => new VictoryQAScript(),
        LegacyBoard.Board => new PointRankQAScript(),
        PvPMenu => new QAStartPvP(),
        _ => null,
    };

    /// <summary>The wallet has three counters: for gems, lives and coins.</summary>
    private static QAScript? CreateCounterScript(Stagenode counter)
    {
        var row = counter.Parent;
        if (row?.Get<Wallet>() == null) return null;
        return counter.SiblingIndex switch
        {
            0 => new CurrencyQAScript(WalletConst.GemID, 10),
            1 => new LivesQA(),
            2 => new CurrencyQAScript(WalletConst.CoinID, 100),
            _ => null,
        };
    }
}
