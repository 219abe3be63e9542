/*
 * Keeps older calls about adverts, the piggy bank, payments and wallets working by passing them to
 * the current members. No state is held here, so each effect and result comes from the object
 * being extended. Some names sound like plain queries or simple additions, but the call behind
 * them does more or takes less than the name suggests, so check the target before changing a
 * caller.
 */
using Varnolo.Economy.Ads;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(InterstitialAdsBlockerControl blocker) { public bool HasPurchasedOffer => blocker.AreAdvertsBlocked; }

    /// <summary>
    /// The setting is read anew at each call, so changed parameters apply from the next match
    /// event.
    /// </summary>
    extension(InterstitialControl adverts)
    {
        public Task<bool> PvEMatchStarting() =>
            adverts.ShowIfDue(adverts.Parameters.Data.PvePreGameInterstitials, InterstitialControl.PVE_PRE_GAME);
        public Task<bool> PvEMatchEnded(string placement = InterstitialControl.PVE_POST_GAME) =>
            adverts.ShowIfDue(adverts.Parameters.Data.PvePostGameInterstitials, placement);
        public Task<bool> PvPMatchEnded() => adverts.ShowAfterDuel();
        // The default placement is PWF_CONTINUE. A caller's own placement replaces it, but
        // PwfInterstitials remains the setting.
        public Task<bool> PwFMatchEnded(string placement = InterstitialControl.PWF_CONTINUE) =>
            adverts.ShowIfDue(adverts.Parameters.Data.PwfInterstitials, placement);
        public Task<bool> StreakModeMatchBegining() =>
            adverts.ShowIfDue(adverts.Parameters.Data.StreakPreGameInterstitials, InterstitialControl.STREAK_PRE_GAME);
        public Task<bool> StreakModeMatchEnded() =>
            adverts.ShowIfDue(adverts.Parameters.Data.StreakPostGameInterstitials, InterstitialControl.STREAK_POST_GAME);
    }

    extension(PiggyBankManager bank)
    {
        public PiggyBankGain AbsorbJewels(Rank oldRank, Rank newRank, int level) => bank.AddGems(oldRank, newRank, level);
        // Sets the balance to the start amount instead of adding to it, so whatever the bank held
        // before is replaced.
        public void ResetJewels() => bank.SetBalance(bank.PiggyBankData.StartAmount);
    }

    /// <summary>
    /// Reaching the maximum is enough: 500 of 500 is full, and so is any amount above it.
    /// </summary>
    extension(PiggyBankService offer) { public bool IsPiggyBankFull() => offer.GetCurrentAmount() >= offer.GetMaxAmount(); }
    extension(ITransactionModule transactions) { public bool TryAddTransaction(string uid, Transaction transaction) => transactions.TryAdd(transaction); }

    extension(PaymentManager payments)
    {
        // Asking runs TryConnect, so this is an action to await and not a cheap check of a stored
        // flag.
        public Task<bool> IsOnline() => payments.TryConnect();

        /// <summary>Starts a purchase under an ID chosen by the caller. If they repeat it, the popup isn't shown again.</summary>
        public void ProcessPayment(string uid, IPaymentData payment, RewardData rewards) =>
            payments.Pay(new Transaction(uid, payment, rewards), showsPopup: !payments.Payments.HasTransactionWithUid(uid));
    }

    extension(IWalletDataProvider wallet)
    {
        /// <summary>Always returns true.</summary>
        public bool AddCurrencyWalletDeferred(CurrencyWallet added)
        {
            // Only the ID and the amount are passed on, so the wallet doesn't receive the given
            // CurrencyWallet object itself.
            wallet.AddAmountDeferred(added.Id, added.Amount);
            return true;
        }
    }
}
