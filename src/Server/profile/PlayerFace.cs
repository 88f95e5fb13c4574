namespace Server;

/// <summary>How other players see this one: the name, and a portrait in a frame.</summary>
sealed class PlayerFace
{
    /// <summary>The frame that everybody has from the start.</summary>
    public const string FirstFrame = "default";

    /// <summary>The player's name; empty until one is chosen.</summary>
    public string name = "";
    public string avatar = ProfileAvatars.IdOf(PlayerType.Warrior, 0),
        frame = FirstFrame;
    public int nameChanges;

    /// <summary>
    /// When the profile was last changed, in milliseconds since 1970. No two changes have the same time.
    /// </summary>
    public long changedAt;

    /// <summary>
    /// Frames that were given to the player, for example for a place in a season's ranking. All others follow from
    /// rules.
    /// </summary>
    public List<string> wonFrames = [];

    public static PlayerFace Of(Account account) => account.Get<PlayerFace>();

    /// <summary>Gives a frame to the player.</summary>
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
            // This is only sent once the name was changed: if it is empty, the game knows that the first change is
            // free.
            displayNameNormalized = nameChanges > 0 ? DisplayNames.Normalize(name) : "",
            avatarId = avatar,
            frameId = frame,
            profileUpdatedAt = changedAt,
            displayNameChangeCount = nameChanges,
            ownedProfileFrameIds = [.. wonFrames],
        };

    /// <returns>Whether the change is also shown in a ranking.</returns>
    public bool NoteChange(Account account)
    {
        changedAt = Math.Max(account.NowMs, changedAt + 1);
        return Rankings.ShowAnew(account);
    }
}
