namespace Varnolo.Players.Wallets;

/// <summary>How the player pays for something that he does in the game.</summary>
public enum InGameSpendMethod { Currency = 0, MultiCurrency = 1, Ad = 3, Free = 4 }
