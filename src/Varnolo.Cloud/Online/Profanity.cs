using System.Text;

namespace Varnolo.Online;

/// <summary>Masks offensive words in players' names.</summary>
public static class Profanity
{
    // These never occur inside a harmless word or name.
    private static readonly string[] WordParts =
    [
        "arschloch", "asshole", "bollock", "bullshit", "cabrón", "coño", "fotze", "fuck", "hurensohn", "mierda", "pendejo", "putain", "scheiss", "scheiß",
        "shithead", "stronzo", "vaffanculo",
    ];

    // These occur in harmless words and names, so they only count as whole words. Examples: Harshit and Matsushita, Benazir and Ignazio,
    // Saltwater, Thure, Pornchai, Slutsky, Iwanka, therapist, reputation.
    private static readonly string[] WholeWords =
    [
        "anal", "anus", "arse", "ass", "bastard", "bastards", "bitch", "bitches", "boob", "boobs", "cabron", "cock", "connard", "cum", "cunt", "cunts", "fag",
        "faggot", "faggots", "fick", "ficken", "ficker", "hitler", "hure", "huren", "jizz", "merde", "nazi", "nazis", "nigga", "niggas", "nigger", "niggers",
        "nutte", "nutten", "penis", "piss", "porn", "porno", "prick", "pussy", "puta", "putas", "rape", "rapist", "salope", "sex", "shit", "shits", "shitty",
        "slut", "sluts", "spastic", "spic", "tits", "twat", "twats", "vagina", "wank", "wanker", "wankers", "whore", "whores", "wichser",
    ];

    /// <summary>Returns the text with an asterisk for each letter of an offensive word, or the same text if there is none.</summary>
    public static string Mask(string text)
    {
        var plain = string.Concat(text.Select(Simplify));
        var masked = new StringBuilder(text);
        foreach (var word in WordParts) Cover(word, canBePart: true);
        foreach (var word in WholeWords) Cover(word, canBePart: false);
        return masked.ToString();

        void Cover(string word, bool canBePart)
        {
            for (var at = plain.IndexOf(word, StringComparison.Ordinal); at >= 0; at = plain.IndexOf(word, at + 1, StringComparison.Ordinal))
            {
                var end = at + word.Length;
                if (IsNumber(text.AsSpan(at, word.Length))) continue;
                if (!canBePart && !IsWord(text, at, end)) continue;
                for (var i = at; i < end; i++) masked[i] = '*';
            }
        }
    }

    /// <summary>
    /// Whether there are no letters right before or after the word. Since names are often written LikeThis, a capital letter after a
    /// lower-case one starts a new word.
    /// </summary>
    private static bool IsWord(string text, int from, int to)
    {
        var isStart = from == 0 || !char.IsLetter(text[from - 1]) || StartsNewWord(from);
        var isEnd = to == text.Length || !char.IsLetter(text[to]) || StartsNewWord(to);
        return isStart && isEnd;

        bool StartsNewWord(int at) => char.IsLower(text[at - 1]) && char.IsUpper(text[at]);
    }

    /// <summary>Whether the text is just a number, such as 455. Its digits don't stand for letters.</summary>
    private static bool IsNumber(ReadOnlySpan<char> text) => !text.ContainsAnyExceptInRange('0', '9');

    /// <summary>Replaces digits and symbols that can be read as letters.</summary>
    private static char Simplify(char letter) => letter switch
    {
        '0' => 'o',
        '1' or '!' => 'i',
        '3' => 'e',
        '4' or '@' => 'a',
        '5' or '$' => 's',
        '7' => 't',
        _ => char.ToLowerInvariant(letter),
    };
}
