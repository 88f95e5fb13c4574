using Engine;

namespace OutGame.Auth;

/// <summary>
/// The keys of all accounts that were ever played on this device. An account is lost with its key, so no key is ever
/// thrown away.
/// </summary>
sealed class IdentityKeys(IFiles files)
{
    readonly SafeFile _file = new(files, IdentityService.FileName);
    readonly WireJson _json = new() { KeepsUnknown = true };
    Kept? _kept;
    bool _isUnwritten;

    /// <summary>The file of the keys can't be read, so it isn't known which account plays here.</summary>
    public bool AreRefused => All.Count == 0 && _file.IsRefused;

    List<IdentityKey> All
    {
        get
        {
            // Keys are never thrown away, so a file without any can't be right.
            _kept ??= _file.Read(text => _json.Read<Kept>(text) is { keys.Count: > 0 } kept ? kept : null);
            if (!_file.IsRefused)
                _kept ??= new();
            // While the disk refuses the file, each call reads it anew.
            return _kept?.keys ?? [];
        }
    }

    /// <summary>The key of the account that plays at that server.</summary>
    public IdentityKey? Current(string server) => All.FindLast(key => key.server == server && !key.isLeft);

    public IdentityKey? Find(string server, string uid) => All.FindLast(key => key.server == server && key.uid == uid);

    public bool Knows(string uid) => uid.Length > 0 && All.Exists(key => key.uid == uid);

    public bool IsOfOther(string server, string uid) => All.Exists(key => key.server != server && key.uid == uid);

    /// <summary>
    /// The keys that were made for an account whose id isn't known here, since the server's answer was lost.
    /// </summary>
    public IdentityKey[] Unnamed(string server) => [.. All.Where(key => key.server == server && key.uid.Length == 0)];

    /// <summary>
    /// Adds a key for a new account. It is on the disk before the server hears of it: if the answer is lost, asking
    /// again must not make a second account.
    /// </summary>
    public IdentityKey Add(string server, string secret)
    {
        var made = new IdentityKey { server = server, secret = secret };
        All.Add(made);
        Save();
        return made;
    }

    public void Name(IdentityKey key, string uid, DateTimeOffset now)
    {
        key.uid = uid;
        key.createdAt = now.ToUnixTimeMilliseconds();
        Save();
    }

    /// <summary>Adds the key of an account that was signed in with a login. From now on the key opens it.</summary>
    public IdentityKey Admit(string server, string secret, IdentityLoginResponse answer)
    {
        var made = new IdentityKey
        {
            server = server,
            secret = secret,
            uid = answer.uid,
            createdAt = answer.createdAt,
            logins = answer.logins,
        };
        All.Add(made);
        Choose(made);
        return made;
    }

    /// <summary>Notes the logins of the account.</summary>
    public void Link(IdentityKey key, List<IdentityLinkedLogin> logins)
    {
        key.logins = logins;
        Save();
    }

    public void Choose(IdentityKey key)
    {
        foreach (IdentityKey other in All.Where(other => other.server == key.server))
            other.isLeft = other != key;
        Save();
    }

    public void Leave(string server)
    {
        foreach (IdentityKey key in All.Where(key => key.server == server))
            key.isLeft = true;
        Save();
    }

    /// <summary>Writes the keys once more if the disk has refused them.</summary>
    public void Retry()
    {
        if (_isUnwritten)
            Save();
    }

    /// <summary>Without the file the next start begins a new account, so a failure is logged as an error.</summary>
    void Save()
    {
        string text = _json.Write(_kept);
        try
        {
            // Written twice, since the file before the last write takes the place of a damaged one. An older one would
            // let another account play here, or none.
            _file.Write(text);
            _file.Write(text);
            _isUnwritten = false;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            if (!_isUnwritten)
                Log.Error($"[auth] {_file.Name} could not be written", problem);
            _isUnwritten = true;
        }
    }

    sealed class Kept
    {
        public List<IdentityKey> keys = [];
    }
}

sealed class IdentityKey
{
    public string server = "",
        secret = "",
        uid = "";

    /// <summary>The account has signed out, or another one has signed in after it.</summary>
    public bool isLeft;

    /// <summary>In milliseconds since 1970; 0 for accounts of earlier versions of the game.</summary>
    public long createdAt;

    /// <summary>The account's own logins, as they were last known.</summary>
    public List<IdentityLinkedLogin> logins = [];
}
