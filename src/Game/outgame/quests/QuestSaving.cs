using OutGame.Auth;

/// <summary>Writes the daily quests into the save.</summary>
sealed class QuestSaving(QuestDay day)
{
    /// <summary>Whether the quests have changed since they were last saved.</summary>
    public bool HasNews { get; set; }

    public void SaveNews()
    {
        if (HasNews && Keep())
            SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>The task ends when the news are on the disk, since the game closes after it.</summary>
    public Task Quit()
    {
        if (!HasNews || !Keep())
            return Task.CompletedTask;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.SaveAccountSoon();
        return save.SaveToDisk();
    }

    /// <summary>
    /// Writes the quests into the save in memory. False when nothing can be saved now, or when the save is another
    /// player's, who must not get them.
    /// </summary>
    bool Keep()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.CanSave)
            return false;
        HasNews = false;
        if (!save.IsLocalOwnedBy(AuthRuntimeContext.Uid))
            return false;
        QuestRecords.Keep(
            save,
            day.Id,
            day.Selected,
            day.Progress,
            [.. day.Claimed],
            day.IsMilestoneClaimed,
            isSaved: false
        );
        return true;
    }
}
