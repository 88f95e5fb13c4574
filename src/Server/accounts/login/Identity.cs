using System.Security.Cryptography;

namespace Server;

/// <summary>
/// Decides which account a device may open. A guest's secret alone is enough. After a login, the device's own secret is
/// remembered with the account, so that no login page opens at the next start. These requests come without a token:
/// they are how a device gets one.
/// </summary>
sealed class Identity(Road road, IAccountStore store, Proofs proofs, LoginProofs logins, WireJson json)
{
    /// <summary>The name of the entry, stored with a login, that holds the id of the account it opens.</summary>
    const string Opens = "uid";

    const string LinkLetter = "account_link_1";

    public static bool Answers(string function) => function.StartsWith("identity", StringComparison.Ordinal);

    public async Task<object> Answer(string function, string text) =>
        function switch
        {
            "identitySignInGuest" => await Open(Read<IdentitySignInRequest>(text)),
            "identityBeginLogin" => Begin(Read<IdentityBeginLoginRequest>(text)),
            "identityFindLogin" => await Find(Read<IdentityLoginRequest>(text)),
            "identitySignInLogin" => await SignIn(Read<IdentityLoginRequest>(text)),
            "identityLinkLogin" => await Link(Read<IdentityLoginRequest>(text)),
            "identityListLogins" => await List(Read<IdentitySignInRequest>(text)),
            "identityForgetNew" => await ForgetNew(Read<IdentitySignInRequest>(text)),
            _ => throw new RefusedException("NOT_FOUND", "There is no such function."),
        };

    async Task<IdentitySignInResponse> Open(IdentitySignInRequest key) =>
        proofs.SignIn(await Owner(key.secret, key.uid));

    IdentityBeginLoginResponse Begin(IdentityBeginLoginRequest asked) =>
        logins.Begin(asked.provider, Device(asked.secret));

    /// <summary>Tells which account a login opens, without changing anything.</summary>
    async Task<IdentityLoginResponse> Find(IdentityLoginRequest asked)
    {
        ProvedLogin login = await logins.Check(asked.provider, asked.idToken, Device(asked.secret));
        return Tell(await store.Change(login.Owner, Uid) ?? throw Missing());
    }

    /// <summary>
    /// Allows the device to open the account of this login. A new login gets a new account, unless the request names an
    /// account that it expects.
    /// </summary>
    async Task<IdentityLoginResponse> SignIn(IdentityLoginRequest asked)
    {
        string device = Device(asked.newSecret.Length > 0 ? asked.newSecret : asked.secret);
        ProvedLogin login = await logins.Check(asked.provider, asked.idToken, Device(asked.secret));
        while (true)
        {
            string? known = await store.Change(login.Owner, Uid);
            if (asked.uid.Length > 0 && asked.uid != known)
                throw known is null
                    ? Missing()
                    : new RefusedException("ERR_OTHER_ACCOUNT", "That is the login of another account.");
            string uid = known ?? Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(14));
            IdentityLoginResponse? entered = await road.Change(uid, login.Owner, (account, owner) =>
                Uid(owner) == known ? Enter(account, owner, login, device, isNew: known is null) : null
            );
            // Null means that another device with the same login was quicker and has just created the account. Then it
            // is opened in the next round.
            if (entered is not null)
                return entered;
        }
    }

    IdentityLoginResponse Enter(Account account, IEntries owner, ProvedLogin login, string device, bool isNew)
    {
        OwnLogins own = account.Get<OwnLogins>();
        if (isNew)
        {
            own.Add(login);
            own.madeBy = device;
            owner.Put(Opens, account.Id);
        }
        else
            own.Rename(login);
        own.Trust(device);
        account.Save();
        IdentityLoginResponse told = Tell(account.Id);
        told.isNewUser = isNew;
        told.createdAt = account.MadeAtMs;
        told.logins = own.ToWire();
        return told;
    }

    /// <summary>Adds a login to the player's account, which keeps its id.</summary>
    async Task<IdentityLoginResponse> Link(IdentityLoginRequest asked)
    {
        string uid = await Owner(asked.secret, asked.uid);
        ProvedLogin login = await logins.Check(asked.provider, asked.idToken, Device(asked.secret));
        return await road.Change(uid, login.Owner, (account, owner) =>
        {
            OwnLogins own = account.Get<OwnLogins>();
            string? known = Uid(owner);
            if (known is not null && known != uid)
                throw new RefusedException("CREDENTIAL_ALREADY_IN_USE", "Another account has this login.");
            if (known is null && own.logins.Count > 0)
                throw new RefusedException("ERR_ALREADY_LINKED", "This account has another login.");
            if (known is null)
            {
                own.Add(login);
                owner.Put(Opens, uid);
                Mailbox.Send(account, LinkLetter);
                account.Save();
            }
            IdentityLoginResponse told = Tell(uid);
            told.createdAt = account.MadeAtMs;
            told.logins = own.ToWire();
            return told;
        });
    }

    async Task<IdentityLoginsResponse> List(IdentitySignInRequest key)
    {
        string uid = await Owner(key.secret, key.uid);
        return new()
        {
            logins = await road.Change(uid, account => account.Get<OwnLogins>().ToWire()),
            offeredProviders = [.. logins.Offered],
        };
    }

    /// <summary>
    /// Deletes an account that this device has just created by signing in, if nobody has played in it yet. All of it
    /// happens in one step, or somebody could start to play in between.
    /// </summary>
    async Task<IdentityForgetResponse> ForgetNew(IdentitySignInRequest key)
    {
        string uid = await Owner(key.secret, key.uid),
            device = Device(key.secret);
        string? login = await road.Change(uid, MadeHere);
        if (login is null)
            return new();
        bool isForgotten = await road.Change(uid, login, (account, owner) =>
        {
            // The login may have been removed in the meantime, and may open another account by now.
            if (MadeHere(account) != login || Footprints.Of(account).Count > 0)
                return false;
            account.Entries.Clear();
            owner.Clear();
            return true;
        });
        return new() { isForgotten = isForgotten };

        string? MadeHere(Account account) =>
            account.Get<OwnLogins>() is { logins: [var only] } own && own.madeBy == device ? only.owner : null;
    }

    /// <summary>The id of the account that this secret opens.</summary>
    async Task<string> Owner(string secret, string uid)
    {
        string guest = Proofs.GuestOf(secret),
            device = Device(secret);
        if (uid.Length == 0 || uid == guest)
            return guest;
        if (!await road.Change(uid, account => account.Get<OwnLogins>().devices.Contains(device)))
            throw new RefusedException("UNAUTHENTICATED", "Sign in again.");
        return uid;
    }

    static string Device(string secret) => Proofs.Mark("device", secret);

    static string? Uid(IEntries owner) => owner.Find(Opens);

    static RefusedException Missing() => new("USER_NOT_FOUND", "This login has no account.");

    IdentityLoginResponse Tell(string uid)
    {
        IdentitySignInResponse proof = proofs.SignIn(uid);
        return new()
        {
            uid = uid,
            idToken = proof.idToken,
            expiresInSeconds = proof.expiresInSeconds,
        };
    }

    T Read<T>(string text)
        where T : class, new() => json.ReadRequest<T>(text);
}
