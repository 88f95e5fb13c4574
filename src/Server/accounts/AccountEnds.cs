using System.Globalization;

namespace Server;

/// <summary>
/// Removes a login from an account, and deletes whole accounts. A login is stored outside the account that it opens, so
/// both are changed in one step.
/// </summary>
sealed class AccountEnds(IAccountStore store, Road road, WireJson json)
{
    /// <summary>
    /// The name of the entry with the time at which an account is to be deleted, in milliseconds since 1970. It is
    /// empty if the owner has changed their mind.
    /// </summary>
    const string Due = "goesAt";

    static readonly TimeSpan _grace = TimeSpan.FromDays(30);

    public static bool Answers(string function) => function is "authUnlinkProvider" or "authDeleteCurrentUser";

    public async Task<object> Answer(string function, string uid, string text)
    {
        await road.Change(uid, static account =>
        {
            account.Get<AccountProfile>().standing.EnsureMayPlay(account.Now);
            return true;
        });
        return function == "authUnlinkProvider"
            ? await Unlink(uid, json.ReadRequest<AuthUnlinkProviderRequest>(text))
            : await DeleteNow(uid);
    }

    /// <summary>Deletes the player's account after 30 days. Until then the player can change their mind.</summary>
    [Function("accountRequestDeletion")]
    static AccountRequestDeletionResponse Request(Account account)
    {
        AccountProfile profile = account.Get<AccountProfile>();
        // Asking again doesn't start the 30 days anew.
        if (profile.standing.StatusAt(account.Now) != AccountStatusValues.DeletionRequested)
        {
            profile.standing = new()
            {
                status = AccountStatusValues.DeletionRequested,
                since = account.NowMs,
                goesAt = (account.Now + _grace).ToUnixTimeMilliseconds(),
            };
            account.Entries.Put(Due, profile.standing.goesAt.ToString(CultureInfo.InvariantCulture));
        }
        AccountStatusGetResponse told = profile.standing.ToResponse(account);
        return new()
        {
            uid = account.Id,
            status = told.status,
            deletionScheduledAt = told.deletionScheduledAt,
        };
    }

    /// <summary>Takes back the request for deletion.</summary>
    [Function("accountCancelDeletion")]
    static AccountCancelDeletionResponse Cancel(Account account)
    {
        AccountProfile profile = account.Get<AccountProfile>();
        if (profile.standing.StatusAt(account.Now) == AccountStatusValues.DeletionRequested)
        {
            profile.standing = new();
            account.Entries.Put(Due, "");
        }
        return new() { uid = account.Id, status = profile.standing.StatusAt(account.Now) };
    }

    /// <summary>Deletes all accounts that are due.</summary>
    public async Task Sweep(CancellationToken ct)
    {
        long settled = await SettledTime.Look(road);
        await foreach ((string account, string text) in store.ListAll(Due, ct))
        {
            // A small record stays, so that the owner is told if they come back. By then somebody else may be using the
            // same login.
            if (text.Length > 0 && long.Parse(text, CultureInfo.InvariantCulture) <= settled)
                await Delete(
                    account,
                    static account =>
                        account.Get<AccountProfile>().standing.StatusAt(account.Now) == AccountStatusValues.Deleted,
                    isRemembered: true
                );
        }
    }

    async Task<AuthUnlinkProviderResponse> Unlink(string uid, AuthUnlinkProviderRequest asked)
    {
        if (asked.targetUid.Length > 0 && asked.targetUid != uid)
            throw new RefusedException("PERMISSION_DENIED", "That is another account.");
        string? login = await road.Change(uid, account => account.Get<OwnLogins>().Find(asked.unlinkedProvider)?.owner);
        return login is null ? throw Missing() : await road.Change(uid, login, (account, owner) =>
            {
                OwnLogins own = account.Get<OwnLogins>();
                if (own.Find(asked.unlinkedProvider) is not { } known || known.owner != login)
                    throw Missing();
                own.logins.Remove(known);
                owner.Clear();
                account.Save();
                return new AuthUnlinkProviderResponse
                {
                    uid = uid,
                    provider = own.Provider,
                    isAnonymous = own.IsGuest,
                    unlinkedProvider = asked.unlinkedProvider,
                    remainingProviderIds = [.. own.logins.Select(static one => one.provider)],
                    sessionOnly = own.IsGuest,
                };
            });

        static RefusedException Missing() => new("ERR_NOT_LINKED", "That login is not linked.");
    }

    async Task<AuthDeleteCurrentUserResponse> DeleteNow(string uid)
    {
        bool isDone = await Delete(uid, static account => account.IsDeveloper, isRemembered: false);
        return isDone
            ? new()
            {
                ok = true,
                uid = uid,
                deletedUserDoc = true,
                deletedAuthUser = true,
            }
            : throw new RefusedException("PERMISSION_DENIED", "Only developers lose an account at once.");
    }

    /// <param name="isMeant">
    /// Whether the account may be deleted. This is checked in the same step that deletes it.
    /// </param>
    /// <returns>False if the account may not be deleted.</returns>
    async Task<bool> Delete(string uid, Func<Account, bool> isMeant, bool isRemembered)
    {
        Deletion outcome;
        do
        {
            string? login = await road.Change(uid, LoginOf);
            outcome = login is null
                ? await road.Change(uid, account => Clear(account, null, null))
                : await road.Change(uid, login, (account, owner) => Clear(account, login, owner));
        } while (outcome == Deletion.OtherLogin);
        return outcome == Deletion.Done;

        Deletion Clear(Account account, string? login, IEntries? owner)
        {
            if (!isMeant(account))
                return Deletion.NotMeant;
            if (LoginOf(account) != login)
                return Deletion.OtherLogin;
            AccountProfile profile = account.Get<AccountProfile>();
            account.Entries.Clear();
            owner?.Clear();
            if (isRemembered)
                account.Entries.Put(nameof(AccountProfile), json.Write(RestOf(profile, account.NowMs)));
            return Deletion.Done;
        }
    }

    static string? LoginOf(Account account) => account.Get<OwnLogins>().logins is [var only, ..] ? only.owner : null;

    /// <summary>The record that is left of a deleted account, so that its owner learns what has happened.</summary>
    static AccountProfile RestOf(AccountProfile profile, long nowMs) =>
        new()
        {
            createdAt = profile.createdAt,
            standing = new() { status = AccountStatusValues.Deleted, since = nowMs },
        };

    enum Deletion
    {
        Done,
        NotMeant,

        /// <summary>
        /// A login was added or removed in the meantime, so the deletion has to start again with the new one.
        /// </summary>
        OtherLogin,
    }
}
