namespace Server;

/// <summary>How others see a player: his name, and a head in its frame.</summary>
sealed class PlayerFace
{
    /// <summary>What everybody begins with.</summary>
    public const string FirstFrame = "default";

    /// <summary>Empty until he gives himself one.</summary>
    public string name = "";
    public string avatar = ProfileAvatars.IdOf(PlayerType.Warrior, 0),
        frame = FirstFrame;
    public int nameChanges;

    /// <summary>In milliseconds since 1970; never the same for two changes.</summary>
    public long changedAt;

    /// <summary>Those that no rule of the game gives, such as for a place in a season.</summary>
    public List<string> wonFrames = [];

    public static PlayerFace Of(Account account) => account.Get<PlayerFace>();

    /// <summary>He may wear it from now on.</summary>
    public static void WinFrame(Account account, string frame)
    {
        PlayerFace face = Of(account);
        if (!face.wonFrames.Contains(frame))
            face.wonFrames.Add(frame);
    }

    public ProfileMineDto ToWire(Account account) =>
        new()
        {
            // Whoever has never changed it isn't told how it is compared: by that the game knows that his first name is
            // free.
            uid = account.Id,
            displayName = name,
            displayNameNormalized = nameChanges > 0 ? DisplayNames.Normalize(name) : "",
            avatarId = avatar,
            frameId = frame,
            profileUpdatedAt = changedAt,
            displayNameChangeCount = nameChanges,
            ownedProfileFrameIds = [.. wonFrames],
        };

    /// <returns>Whether he stands in a ranking, and looks so there too.</returns>
    public bool Change(Account account)
    {
        changedAt = Math.Max(account.NowMs, changedAt + 1);
        return Rankings.ShowAnew(account);
    }
}
