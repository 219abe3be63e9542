namespace Varnolo.Players.Wallets;

/// <summary>How the player pays for something in the game.</summary>
public enum InGameSpendMethod { Currency = 0, MultiCurrency = 1, Ad = 3, Free = 4 }
