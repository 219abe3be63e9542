using Newtonsoft.Json;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Events;

/// <summary>Changes the outcome in the data of a finished game.</summary>
internal static class GameFinishedEventEditing
{
    extension(GameFinishedEventData data)
    {
        public void RefreshGameOutcomeParameters(string? gameOutcome, int playerScore, int opponentScore, int target) =>
            data.GameOutcomeParameters = GameFinishedEventData.DescribeOutcome(gameOutcome, playerScore, opponentScore, target);

        /// <summary>Serialises values of any type as JSON, under the name "game_outcome".</summary>
        public static string BuildJsonString(IReadOnlyDictionary<string, object?> values) =>
            JsonConvert.SerializeObject(new Dictionary<string, object> { [P.GameOutcome] = values });
    }
}
