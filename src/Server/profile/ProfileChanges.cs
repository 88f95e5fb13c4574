/*
 * Answers the game's requests to read or change the profile that PlayerFace keeps for an account.
 * Each change is checked in full before anything is stored, and a refusal is thrown as a
 * RefusedException. A real change then goes through NoteChange, which stamps its time and updates
 * the rankings, and the answer carries the resulting profile.
 */
namespace Server;

/// <summary>Lets players change their names, portraits and frames.</summary>
static class ProfileChanges
{
    [Function("profileGetMine")]
    static ProfileGetMineResponse Get(Account account) =>
        new() { ok = true, profile = PlayerFace.Of(account).ToWire(account) };

    /// <summary>
    /// Changes the player's name. Asking for the current name costs nothing, so a repeated request isn't charged twice.
    /// </summary>
    [Function("profileUpdateDisplayName")]
    static ProfileUpdateDisplayNameResponse Rename(Account account, ProfileUpdateDisplayNameRequest asked)
    {
        PlayerFace face = PlayerFace.Of(account);
        string name = asked.displayName.Trim();
        // The count matters as well: before the first change the name may still be empty, and an
        // empty request must reach Check and be refused rather than succeed here.
        if (name == face.name && face.nameChanges > 0)
            return new() { ok = true, profile = face.ToWire(account) };
        // This comes before the payment, so a name that is refused costs nothing.
        Check(account, name);
        // The first change is free, and each later one costs the price from the economy settings.
        int price = face.nameChanges == 0 ? 0 : account.Economy.displayNamePrice;
        if (!Purse.TryChange(account, Purse.StarGem, -price, "display_name"))
            throw new RefusedException("DISPLAY_NAME_INSUFFICIENT_STARGEM", "There are too few star gems.");
        TakenNames.Take(account, name);
        face.name = name;
        // From now on renaming costs gems, and ToWire sends the normalized name, which tells the
        // game so.
        face.nameChanges++;
        // Initializers run from top to bottom, so NoteChange has to stay above ToWire: otherwise
        // the profile would carry the old time.
        return new()
        {
            ok = true,
            changed = true,
            starGemCharged = price,
            leaderboardSnapshotPatched = face.NoteChange(account),
            profile = face.ToWire(account),
        };
    }

    [Function("profileUpdateAvatar")]
    static ProfileUpdateAvatarResponse Dress(Account account, ProfileUpdateAvatarBothRequest asked)
    {
        PlayerFace face = PlayerFace.Of(account);
        // An empty id means "keep what is there", so the game can change one of the two alone.
        string avatar = asked.avatarId.Length > 0 ? OwnAvatar(account, asked.avatarId) : face.avatar,
            frame = asked.frameId.Length > 0 ? asked.frameId : face.frame;
        // Only a frame that is asked for is checked, so one already worn stays on even if its rule
        // no longer holds. Nothing is stored yet, so a locked frame also leaves the portrait as it
        // was.
        if (asked.frameId.Length > 0 && !OwnsFrame(account, frame))
            throw new RefusedException("ERR_FRAME_LOCKED", "The player doesn't own this frame.");
        // Must be worked out before the fields are overwritten. If both are the same, NoteChange
        // is skipped and the profile keeps its time.
        bool isOther = avatar != face.avatar || frame != face.frame;
        face.avatar = avatar;
        face.frame = frame;
        return new()
        {
            ok = true,
            changed = isOther,
            leaderboardSnapshotPatched = isOther && face.NoteChange(account),
            profile = face.ToWire(account),
        };
    }

    /// <summary>The portrait with this id, in the spelling that is stored.</summary>
    /// <exception cref="RefusedException">The player doesn't own it.</exception>
    static string OwnAvatar(Account account, string id) =>
        ProfileAvatars.TryRead(id, out PlayerType hero, out int look)
        && ProfileAvatars.Offered.Contains(hero)
        && Heroes.IsWon(account, hero)
        && Heroes.HasLook(account, hero, look)
            ? ProfileAvatars.IdOf(hero, look)
            : throw new RefusedException("ERR_AVATAR_LOCKED", "The player doesn't own this portrait.");

    /// <summary>
    /// The first rule that is broken decides which error code the game receives.
    /// </summary>
    static void Check(Account account, string name)
    {
        if (name.Length == 0)
            throw new RefusedException("DISPLAY_NAME_TOO_SHORT", "A name has letters.");
        if (DisplayNames.IsTooLong(name))
            throw new RefusedException(
                "DISPLAY_NAME_TOO_LONG",
                $"A name has at most {DisplayNames.MostLetters} letters."
            );
        if (
            !DisplayNames.HasOnlyLetters(name, allowsAllScripts: true)
            || account.Content.Get<BlockedWords>(BlockedWords.ResourceName).AreIn(name)
        )
            throw new RefusedException("DISPLAY_NAME_INVALID_CHARS", "No name may contain this.");
        if (!TakenNames.IsFree(account, name))
            throw new RefusedException("DISPLAY_NAME_TAKEN", "Somebody else has this name.");
    }

    /// <summary>
    /// An id that the content doesn't know counts as not owned.
    /// </summary>
    static bool OwnsFrame(Account account, string id) =>
        account.Content.Find<ProfileFrame>(id) is { } frame && Owns(account, frame);

    /// <summary>
    /// Apart from won frames, ownership isn't kept as a list but worked out from the account's
    /// present state. A new unlock rule needs its own arm, since a value without one makes the
    /// switch throw.
    /// </summary>
    static bool Owns(Account account, ProfileFrame frame) =>
        frame.unlockRule switch
        {
            ProfileFrameUnlockRule.AlwaysUnlocked => true,
            ProfileFrameUnlockRule.AdRemovalActive => Memberships.IsActive(account, Membership.AdRemoval),
            ProfileFrameUnlockRule.ClassicChallengeStage15 => ModeProgress.HasWon(
                account,
                GameModeType.Classic,
                ChallengeRules.Levels
            ),
            ProfileFrameUnlockRule.ServerOwned => PlayerFace.Of(account).wonFrames.Contains(frame.Name),
            ProfileFrameUnlockRule.TranscendentGroup => AchievementRanks.IndexOf(Achievements.ScoreOf(account))
                == AchievementRanks.Last,
        };
}
