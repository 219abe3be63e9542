using System.Diagnostics;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Gives an account access to the documents that it can read and write; see <see cref="AccessRule"/>.</summary>
internal sealed class Access
{
    /// <summary>A document or collection that an account wants to access.</summary>
    /// <param name="Player">The player in the path. Null if the path has none, or is that of a collection with documents of many players.</param>
    /// <param name="Match">The match in the path. Null if the path has none, or is that of a collection with many matches.</param>
    private readonly record struct Place(AccessRule Rule, string? Player, string? Match);

    /// <summary>What the account can read of a document or collection.</summary>
    private enum View
    {
        /// <summary>Everything, because it belongs to the account. In a collection, that includes listing and searching all documents.</summary>
        Everything,

        /// <summary>Only players' cards.</summary>
        Card,

        /// <summary>Nothing, because it belongs to other accounts.</summary>
        Denied,

        /// <summary>Only that there is nothing to read yet, because the player has no owner or the match doesn't exist.</summary>
        NotFound,
    }

    private readonly CloudSession _session;
    private readonly DocumentTable _documents;

    /// <param name="account">The signed-in account, or null if there is none.</param>
    public Access(CloudSession session, string? account)
    {
        _session = session;
        _documents = new(session);
        Players = new(session, account ?? "");
        if (session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, account ?? "").Count == 0)
            throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
    }

    /// <summary>The players of the signed-in account.</summary>
    public AccountPlayers Players { get; }

    /// <summary>
    /// Whether the document or collection belongs to this account, which can then always read all of it. Otherwise, the account can at most read the
    /// <see cref="PublicPart"/>.
    /// </summary>
    public bool IsOwn(CloudPath path, bool isCollection)
    {
        var place = FindPlace(path, isCollection);
        return FindOwnership(place.Rule.ReadsAll, place) == Ownership.Own;
    }

    public CloudDocument Read(CloudPath path) => Read(path, FindView(path, isCollection: false));

    private CloudDocument Read(CloudPath path, View view) => view switch
    {
        View.Everything => _documents.Read(path),
        View.Card => new CardTable(_session).Read(path),
        View.NotFound => ReadNotFound(path),
        View.Denied => throw Deny(path),
        _ => throw new UnreachableException(),
    };

    /// <summary>Reads a document that didn't exist when its <see cref="View"/> was determined.</summary>
    private CloudDocument ReadNotFound(CloudPath path)
    {
        var document = _documents.Read(path);
        // It may have been created since then, by this account or by another one.
        if (document.Exists && !IsOwn(path, isCollection: false)) throw Deny(path);
        return document;
    }

    /// <summary>Returns the document, or all documents in a collection, as text to send to a game.</summary>
    public IReadOnlyList<DocumentChange> ReadTexts(CloudPath path, bool isCollection)
    {
        var view = FindView(path, isCollection);
        if (view == View.Everything) return _documents.ReadTexts(path, isCollection);
        if (isCollection) throw Deny(path);
        return [CloudWire.ToChange(Read(path, view))];
    }

    /// <summary>Returns the documents in a collection that have been written since the given version.</summary>
    public IReadOnlyList<CloudDocument> ReadSince(CloudPath collection, long version)
    {
        if (FindView(collection, isCollection: true) != View.Everything) throw Deny(collection);
        return _documents.ReadSince(collection, version);
    }

    public IReadOnlyList<CloudDocument> Find(DocumentQuery query) => Find(query, static document => document);

    /// <inheritdoc cref="DocumentTable.Find{T}"/>
    public IReadOnlyList<T> Find<T>(DocumentQuery query, Func<CloudDocument, T> select) where T : class =>
        FindsOnlyCards(query) ? new CardTable(_session).Find(query, select) : _documents.Find(query, select);

    public int Count(DocumentQuery query) => FindsOnlyCards(query) ? new CardTable(_session).Count(query) : _documents.Count(query);

    /// <summary>Executes the writes if none of the documents that were read has changed since.</summary>
    /// <param name="reads">The documents that were read, with their versions at that time.</param>
    /// <returns>False if a document has changed.</returns>
    public bool TryWrite(IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes)
    {
        if (reads.Any(read => ReadVersion(read.Path) != read.Version)) return false;
        foreach (var write in writes)
        {
            // Limit the total size, because other transactions have to wait until everything is written.
            if (_session.WrittenLength > DocumentTable.MaxDocumentLength / 2)
                throw new CloudException(CloudError.InvalidArgument, "The changes are too large to be written together");
            Write(write);
        }
        return true;
    }

    /// <summary>Returns the document's version, but only to accounts that can read the document.</summary>
    private long ReadVersion(CloudPath path) =>
        FindView(path, isCollection: false) == View.Everything ? _documents.ReadVersion(path) : Read(path).Version;

    private void Write(DocumentWrite write)
    {
        var place = FindPlace(write.Path, isCollection: false);
        var rule = place.Rule;
        var ownership = FindOwnership(rule.Writes, place);
        var becomesOwner = ownership == Ownership.NoOwner && rule.Writes == AccessGroup.OwnerOrFirst;
        if (ownership != Ownership.Own && !becomesOwner) throw Deny(write.Path);
        if (!rule.CanWrite(Players, write)) throw Deny(write.Path);

        if (becomesOwner) Players.Claim(place.Player!);
        if (rule.InsteadOfWrite != null) rule.InsteadOfWrite(_session, write);
        else _documents.Write(write, rule.MaxLength);
        rule.AfterWrite?.Invoke(_session, write);
    }

    /// <param name="isCollection">Whether the path is that of a collection instead of a document.</param>
    private static Place FindPlace(CloudPath path, bool isCollection)
    {
        var names = path.Names;
        var rule = Array.Find(AccessRule.All, candidate => candidate.Pattern.Fits(names, isCollection)) ?? throw Deny(path);
        return new(rule, rule.Pattern.Find("{player}", names), rule.Pattern.Find("{match}", names));
    }

    /// <summary>How the account is related to the group. A collection with the data of many players or matches belongs to other accounts.</summary>
    private Ownership FindOwnership(AccessGroup group, Place place)
    {
        switch (group)
        {
            case AccessGroup.Owner:
            case AccessGroup.OwnerOrFirst:
                return place.Player == null ? Ownership.Foreign : Players.FindOwnership(place.Player);
            case AccessGroup.MatchPlayers:
                return place.Match == null ? Ownership.Foreign : Players.FindMatchOwnership(place.Match);
            default:
                return Ownership.Foreign;
        }
    }

    private View FindView(CloudPath path, bool isCollection) => FindView(FindPlace(path, isCollection));

    private View FindView(Place place)
    {
        var ownership = FindOwnership(place.Rule.ReadsAll, place);
        if (ownership == Ownership.Own) return View.Everything;
        if (place.Rule.OthersSee == PublicPart.Card) return View.Card;
        if (ownership == Ownership.Foreign) return View.Denied;
        // The player has no owner yet, or the match doesn't exist, so there is nothing to read.
        return View.NotFound;
    }

    /// <summary>Whether a search only finds players' cards, because the account can't read the documents.</summary>
    /// <exception cref="CloudException">The account can't search the collection at all.</exception>
    private bool FindsOnlyCards(DocumentQuery query)
    {
        var place = FindPlace(query.Collection, isCollection: true);
        var view = FindView(place);
        if (view == View.Everything || KnowsPassword(place.Rule, query)) return false;
        if (view != View.Card) throw Deny(query.Collection);
        return true;
    }

    /// <summary>Whether a search only asks for documents with a certain password, such as the code of a room. With a wrong one, it finds nothing.</summary>
    private static bool KnowsPassword(AccessRule rule, DocumentQuery query) =>
        rule.Password != null
        && query.Filters.Any(filter => filter.Field == rule.Password && filter is { Comparison: Comparison.Equal, Value: string { Length: > 0 } });

    private static CloudException Deny(CloudPath path) => new(CloudError.PermissionDenied, $"Access to {path} denied");
}
