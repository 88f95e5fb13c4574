using Engine;

/// <summary>
/// Accounts that are older than the lesson on karma. They know it already, so it counts as taught. Each account is
/// checked only once.
/// </summary>
static class KarmaVeterans
{
    /// <summary>Key of a setting on this device, with the account that was checked.</summary>
    const string Checked = "karma_tuto_grandfather_checked_v1_";

    /// <param name="isKnownToServer">Whether the server has told what the player has learnt.</param>
    public static void Excuse(string owner, bool isKnownToServer)
    {
        ServerAuthorityData known = SaveLoadDataManager.Instance.Server;
        if (owner.Length == 0 || known.karmaTutorialDone || (!isKnownToServer && !known.tutorialDone))
            return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        bool wasChecked = store.GetInt(Checked + owner) == 1 || store.GetInt(Checked) == 1;
        RuleOut(owner);
        bool hasPlayedOn =
            known.deathTutorialDone
            || known.campWakeUpTutorialDone
            || known.heroPickUpTutorialDone
            || known.astraContentUnlockTutorialDone
            || known.highestNormalStageCleared >= 0;
        if (!wasChecked && known.tutorialDone && hasPlayedOn)
            GameManager.Instance.LessonRecords.Finish(TaughtLesson.Karma);
    }

    /// <summary>Notes that this account needs no check any more.</summary>
    /// <param name="owner">Empty for a player without an account. The note then counts for his first one.</param>
    public static void RuleOut(string owner)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(Checked, 0);
        store.SetInt(Checked + owner, 1);
        store.Flush();
    }
}
