using System.Text;

namespace Varnolo.Online;

/// <summary>Words that no player shall have to read in another one's name.</summary>
public static class Profanity
{
    // These never stand inside a decent word.
    private static readonly string[] Anywhere =
    [
        "arschloch", "asshole", "bastard", "bitch", "bollock", "cabron", "connard", "coño", "fick", "fotze", "fuck", "hitler", "hure", "hurensohn", "jizz",
        "merde", "mierda", "motherf", "nazi", "nigga", "nigger", "pendejo", "porn", "puta", "putain", "pussy", "rapist", "salope", "scheiss", "scheiß", "shit",
        "slut", "stronzo", "twat", "vaffanculo", "wank", "whore", "wichser",
    ];

    private static readonly HashSet<string> Alone =
    [
        "anal", "anus", "arse", "ass", "boob", "boobs", "cock", "coon", "cum", "cunt", "dick", "dyke", "fag", "faggot", "kike", "nutte", "penis", "piss",
        "prick",
        "rape", "sex", "spastic", "spic", "tit", "tits", "vagina",
    ];

    /// <summary>The text with an asterisk for each letter of such a word; the same text if there is none.</summary>
    public static string Mask(string text)
    {
        var plain = string.Concat(text.Select(Simplify));
        var masked = new StringBuilder(text);
        foreach (var word in Anywhere)
            for (var at = plain.IndexOf(word, StringComparison.Ordinal); at >= 0; at = plain.IndexOf(word, at + 1, StringComparison.Ordinal))
                Cover(at, at + word.Length);
        for (var (begin, i) = (0, 0); i <= plain.Length; i++)
        {
            if (i < plain.Length && char.IsLetter(plain[i])) continue;
            if (Alone.Contains(plain[begin..i])) Cover(begin, i);
            begin = i + 1;
        }
        return masked.ToString();

        void Cover(int from, int to)
        {
            for (var i = from; i < to; i++) masked[i] = '*';
        }
    }

    /// <summary>Digits and signs that are read as letters.</summary>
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
