namespace Server;

/// <summary>
/// The logins of an account, and the devices that may open it by themselves since somebody has signed in there.
/// </summary>
sealed class OwnLogins
{
    const int MostDevices = 20;

    public List<OwnLogin> logins = [];

    /// <summary>The marks of these devices' keys, the newest last.</summary>
    public List<string> devices = [];

    /// <summary>The device on which a sign-in has made this account; empty for that of a guest.</summary>
    public string madeBy = "";

    public bool IsGuest => logins.Count == 0;

    /// <summary>"guest" for whoever has none.</summary>
    public string Provider => logins is [var first, ..] ? first.provider : "guest";

    public OwnLogin? Find(string provider) => logins.Find(login => login.provider == provider);

    public void Add(ProvedLogin login) =>
        logins.Add(
            new()
            {
                provider = login.Provider,
                userId = login.UserId,
                owner = login.Owner,
                name = login.Name,
            }
        );

    /// <summary>The provider may call the player otherwise by now.</summary>
    public void Rename(ProvedLogin login) => logins.Find(own => own.owner == login.Owner)?.name = login.Name;

    public void Trust(string device)
    {
        devices.Remove(device);
        devices.Add(device);
        if (devices.Count > MostDevices)
            devices.RemoveAt(0);
    }

    public List<IdentityLinkedLogin> ToWire() =>
        [
            .. logins.Select(static login => new IdentityLinkedLogin
            {
                provider = login.provider,
                userId = login.userId,
                name = login.name,
            }),
        ];
}

sealed class OwnLogin
{
    public string provider = "",
        userId = "",
        owner = "",
        name = "";
}
