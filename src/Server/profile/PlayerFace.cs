namespace Server;

/// <summary>How others see a player: his name, and a head in its frame.</summary>
sealed class PlayerFace
{
    /// <summary>Everybody begins with this frame.</summary>
    public const string FirstFrame = "default";

    /// <summary>The player's name; empty until he gives himself one.</summary>
    public string name = "";
    public string avatar = ProfileAvatars.IdOf(PlayerType.Warrior, 0),
        frame = FirstFrame;
    public int nameChanges;

    /// <summary>In milliseconds since 1970; never the same for two changes.</summary>
    public long changedAt;

    /// <summary>Frames that no rule of the game gives, such as for a place in a season.</summary>
    public List<string> wonFrames = [];

    public static PlayerFace Of(Account account) => account.Get<PlayerFace>();

    /// <summary>Gives the player a frame that he may wear from now on.</summary>
    public static void WinFrame(Account account, string frame)
    {
        PlayerFace face = Of(account);
        if (!face.wonFrames.Contains(frame))
            face.wonFrames.Add(frame);
    }

    public ProfileMineDto ToWire(Account account) =>
        new()
        {
            uid = account.Id,
            displayName = name,
            // The normal form is told only after a change: without it the game knows that the player's first name is
            // free.
            displayNameNormalized = nameChanges > 0 ? DisplayNames.Normalize(name) : "",
            avatarId = avatar,
            frameId = frame,
            profileUpdatedAt = changedAt,
            displayNameChangeCount = nameChanges,
            ownedProfileFrameIds = [.. wonFrames],
        };

    /// <returns>Whether the player stands in a ranking, and looks so there too.</returns>
    public bool NoteChange(Account account)
    {
        changedAt = Math.Max(account.NowMs, changedAt + 1);
        return Rankings.ShowAnew(account);
    }
}
