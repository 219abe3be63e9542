using Varnolo.Players.Profiles;

namespace Varnolo.Economy.Offers;

/// <summary>Second names for members of the piggy bank, some of which call its gems jewels.</summary>
internal static class PiggyBankNames
{
    extension(PiggyBankManager bank)
    {
        public PiggyBankGain AbsorbJewels(Rank oldRank, Rank newRank, int level) => bank.AddGems(oldRank, newRank, level);

        /// <summary>Starts a new bank.</summary>
        public void ResetJewels() => bank.SetBalance(bank.PiggyBankData.StartAmount);
    }

    extension(PiggyBankService offer)
    {
        public bool IsPiggyBankFull() => offer.GetCurrentAmount() >= offer.GetMaxAmount();
    }
}
