namespace Server;

/// <summary>The logins of an account, and the devices that may open it without signing in again.</summary>
sealed class OwnLogins
{
    const int MostDevices = 20;

    public List<OwnLogin> logins = [];

    /// <summary>Hashes of these devices' secrets, the newest last.</summary>
    public List<string> devices = [];

    /// <summary>The device on which this account was created by signing in; empty if it began as a guest's.</summary>
    public string madeBy = "";

    public bool IsGuest => logins.Count == 0;

    /// <summary>The provider of the first login; "guest" if there is none.</summary>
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

    /// <summary>Updates the name of a login, which may have changed at the provider.</summary>
    public void Rename(ProvedLogin login) => logins.First(own => own.owner == login.Owner).name = login.Name;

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
