using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>The accounts that a document belongs to. There is no group for everybody: what strangers can read is a <see cref="PublicPart"/>.</summary>
internal enum AccessGroup
{
    Nobody,

    /// <summary>The account that owns the {player} in the path.</summary>
    Owner,

    /// <summary>The owner or, if the {player} has none yet, any account. The first one that writes becomes the owner.</summary>
    OwnerOrFirst,

    /// <summary>The accounts of the two players in the {match}.</summary>
    MatchPlayers,
}

/// <summary>
/// The part of a document that accounts can read if they don't own it. Games that listen to such documents are disconnected if they have been sent too
/// much, because the owners could keep changing their data.
/// </summary>
internal enum PublicPart
{
    Nothing,

    /// <summary>The player's card, the public summary of their save. It can be read and searched.</summary>
    Card,
}

/// <summary>Who can read and write the documents at a path. Paths without a rule are reserved for the cloud's own functions.</summary>
/// <param name="ReadsAll">The accounts that can read the whole documents. All others can only read what <see cref="OthersSee"/> says.</param>
internal sealed record AccessRule(string Path, AccessGroup ReadsAll, AccessGroup Writes)
{
    /// <summary>
    /// All rules. The first one that fits a path applies. If players of different clouds need a new collection when they play on a friend's server, also
    /// add it to <see cref="Remote.FriendsDocuments"/>.
    /// </summary>
    public static readonly AccessRule[] All =
    [
        new("user_saves/{player}", ReadsAll: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst)
        {
            OthersSee = PublicPart.Card,
            AfterWrite = CheckSizeAndUpdateCard,
        },
        new("player_cards/{player}", ReadsAll: AccessGroup.Nobody, Writes: AccessGroup.Nobody) { OthersSee = PublicPart.Card },
        new("user_sessions/{player}/sessions/{session}", ReadsAll: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst)
        {
            MaxLength = MaxSessionLength,
            AfterWrite = ForgetOldSessions,
        },
        new("match_queue/{player}", ReadsAll: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst)
        {
            Password = MatchQueue.RoomCode,
            InsteadOfWrite = MatchQueue.HandleWrite,
        },
        new("player_rewards/{player}", ReadsAll: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst) { CanWrite = OnlyRemoves },
        new("player_matches/{player}", ReadsAll: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst) { CanWrite = OnlyRemoves },
        new("active_games/{match}", ReadsAll: AccessGroup.MatchPlayers, Writes: AccessGroup.MatchPlayers)
        {
            CanWrite = AnnouncesOwnState,
            InsteadOfWrite = MatchCoordinator.HandleAnnouncement,
        },
        new("active_games/{match}/Actions/{move}", ReadsAll: AccessGroup.MatchPlayers, Writes: AccessGroup.Nobody),
        new("active_games/{match}/{player}/{move}", ReadsAll: AccessGroup.Nobody, Writes: AccessGroup.Owner)
        {
            InsteadOfWrite = MatchCoordinator.HandleAction,
        },
    ];

    /// <summary>The limits for the sessions that a player stores. The game only reads today's, and real ones are half as long.</summary>
    private const int MaxSessions = 100, MaxSessionLength = 500;

    /// <summary>
    /// The maximum total length of an account's saves on a shared cloud. Players who play for hours every day need up to three quarters of it.
    /// </summary>
    public const int MaxTotalSaveLength = 384 * 1024;

    public PathPattern Pattern { get; } = new(Path);

    /// <summary>What all other accounts can read. Mask any text in it that players have written, as <see cref="CardTable"/> does with names.</summary>
    public PublicPart OthersSee { get; private init; }

    /// <summary>The name of a field that works as a password: other accounts can find a document if they know the field's value.</summary>
    public string? Password { get; private init; }

    /// <summary>An additional check that a write must pass.</summary>
    public Func<AccountPlayers, DocumentWrite, bool> CanWrite { get; private init; } = static (_, _) => true;

    /// <summary>
    /// The maximum total length of the document's path and text. If players can write what they like, choose a short one: the server reserves memory to send
    /// saves and cards, but not for other documents.
    /// </summary>
    public int MaxLength { get; private init; } = DocumentTable.MaxDocumentLength;

    /// <summary>Called instead of writing the document.</summary>
    public Action<CloudSession, DocumentWrite>? InsteadOfWrite { get; private init; }

    /// <summary>Called after the write, in the same transaction: if this fails, nothing is written.</summary>
    public Action<CloudSession, DocumentWrite>? AfterWrite { get; private init; }

    private static void CheckSizeAndUpdateCard(CloudSession session, DocumentWrite write)
    {
        // On their own machine, players can have as many saves as they like.
        if (session.IsShared) CheckTotalSaveLength(session, write.Path);
        new CardTable(session).UpdateFromSave(write.Path.Name!, write);
    }

    private static void CheckTotalSaveLength(CloudSession session, CloudPath save)
    {
        var accountSaves = AccountPlayers.FindAllOfSameAccount(session, save.Name!).Select(save.Parent.Child);
        if (new DocumentTable(session).Measure(accountSaves) > MaxTotalSaveLength)
            throw new CloudException(CloudError.InvalidArgument, "This account's saves would be too large");
    }

    private static void ForgetOldSessions(CloudSession session, DocumentWrite write) =>
        new DocumentTable(session).KeepNewest(write.Path.Parent, MaxSessions);

    /// <summary>Whether the write only deletes the document, or the reference to the player's match in it.</summary>
    private static bool OnlyRemoves(AccountPlayers players, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete) return true;
        return write.Kind != WriteKind.Set
            && write.Fields.Count == 1
            && write.Fields.TryGetValue(FirestoreConstants.PlayerActiveMatchDocumentName, out var match)
            && match == null;
    }

    /// <summary>Whether the write only changes whether one of the account's own players is present or wants a rematch.</summary>
    private static bool AnnouncesOwnState(AccountPlayers players, DocumentWrite write)
    {
        if (write is not { Kind: WriteKind.Update, Fields.Count: 1 }) return false;
        var (field, value) = write.Fields.First();
        if (value is not bool) return false;
        var ownSides = players.FindSides(write.Path.Name!) ?? [];
        return ownSides.Any(side => field == side + DuelDocument.Present || field == side + DuelDocument.Rematch);
    }
}
