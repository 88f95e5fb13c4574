using Engine;

namespace OutGame.Auth;

/// <summary>
/// The keys of all who have ever played on this device. One that is lost takes its account with it, so none is ever
/// thrown away.
/// </summary>
sealed class IdentityKeys(IFiles files)
{
    readonly SafeFile _file = new(files, IdentityService.FileName);
    readonly WireJson _json = new() { KeepsUnknown = true };
    Kept? _kept;
    bool _isUnwritten;

    /// <summary>The disk doesn't give them, and whoever plays here is unknown.</summary>
    public bool AreRefused => All.Count == 0 && _file.IsRefused;

    List<IdentityKey> All
    {
        get
        {
            // No key has ever been thrown away, so a file without one isn't ours.
            _kept ??= _file.Read(text => _json.Read<Kept>(text) is { keys.Count: > 0 } kept ? kept : null);
            // The next question may find them.
            return _kept?.keys ?? (_file.IsRefused ? [] : (_kept = new()).keys);
        }
    }

    /// <summary>Of whoever plays at that server.</summary>
    public IdentityKey? Current(string server) => All.FindLast(key => key.server == server && !key.isLeft);

    public IdentityKey? Find(string server, string uid) => All.FindLast(key => key.server == server && key.uid == uid);

    public bool Knows(string uid) => uid.Length > 0 && All.Exists(key => key.uid == uid);

    public bool IsOfOther(string server, string uid) => All.Exists(key => key.server != server && key.uid == uid);

    /// <summary>Their accounts are made, but nobody has told their names.</summary>
    public IdentityKey[] Unnamed(string server) => [.. All.Where(key => key.server == server && key.uid.Length == 0)];

    /// <summary>
    /// On the disk before anybody hears of it: if the answer is lost, asking again must not make a second account.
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

    /// <summary>He has signed in with a login, and this device may open his account from now on.</summary>
    public void Admit(string server, string secret, IdentityLoginResponse answer, DateTimeOffset now)
    {
        var made = new IdentityKey
        {
            server = server,
            secret = secret,
            uid = answer.uid,
            createdAt = answer.createdAt > 0 ? answer.createdAt : now.ToUnixTimeMilliseconds(),
            logins = answer.logins,
        };
        All.Add(made);
        Choose(made);
    }

    /// <summary>How that account signs in from now on.</summary>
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

    /// <summary>What the disk has refused it gets again.</summary>
    public void Retry()
    {
        if (_isUnwritten)
            Save();
    }

    /// <summary>Without it the next start begins a new account, so a failure is heard.</summary>
    void Save()
    {
        string text = _json.Write(_kept);
        try
        {
            // Twice: were the file damaged, the copy before it would let somebody else play here, or nobody.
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

    /// <summary>He has signed out, or somebody else has signed in after him.</summary>
    public bool isLeft;

    /// <summary>In milliseconds since 1970; 0 for one of earlier versions of the game.</summary>
    public long createdAt;

    /// <summary>Of the player's own, as they were last known.</summary>
    public List<IdentityLinkedLogin> logins = [];
}
