using System.Runtime.CompilerServices;
using Varnolo.Core.Utilities;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Sagas;

public interface UpdateNodesListener
{
    void OnUpdateNodes();
}

/// <summary>Members of <see cref="Saga"/> and <see cref="CharacterNodeManager"/> that the game doesn't use. A challenger is the opponent at a level.</summary>
public static class SagaExtensions
{
    private static readonly ConditionalWeakTable<CharacterNodeManager, List<UpdateNodesListener>> UpdateListeners = [];

    extension(Saga saga)
    {
        /// <summary>The number of bosses that the player has reached.</summary>
        public int CurrentBossLevel => saga.CurrentChallengerLevel / Saga.LevelsPerBoss;
    }

    extension(CharacterNodeManager levels)
    {
        public CharacterProfile CurrentChallenger => levels.GetCharacterAtLevel(levels.CurrentChallengerLevel);

        /// <summary>Returns the stars that the player has earned in a level, or 0 if they haven't won it yet.</summary>
        public int GetChallengerBestRank(int level) => levels.GetStars(level);

        public bool IsUnlocked(int level) => levels.SagaProgressionFacade.IsLevelPlayable(level);

        public bool IsBossChestUnlocked(int bossLevel) => levels.CharacterNodeProgressSet!.IsBossChestUnlocked(bossLevel);

        public bool IsChallengersComplete() => levels.CharacterNodeProgressSet!.IsChallengersComplete();

        public void AddUpdateNodesListener(UpdateNodesListener listener) => UpdateListeners.GetOrCreateValue(levels).AddUnique(listener);

        public void RemoveUpdateNodesListener(UpdateNodesListener listener) => UpdateListeners.GetOrCreateValue(levels).Remove(listener);

        public void TriggerUpdateNodesListeners()
        {
            foreach (var listener in UpdateListeners.GetOrCreateValue(levels).ToArray()) listener.OnUpdateNodes();
        }
    }
}
