/// <summary>Keeps what the first visits to the camp have opened: its fire, and later the daily gifts.</summary>
public sealed class FirstCamp(SaveLoadDataManager save)
{
    public bool IsBonfireKnown => save.IsCampTutorialDone || save.Local.campBonfireInteractCompleted;

    public void MarkBonfireUsed()
    {
        if (save.Local.campBonfireInteractCompleted)
            return;
        save.Local.campBonfireInteractCompleted = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>False when the daily gifts were open before, or may not be open yet.</summary>
    public bool OpenDailyGifts(bool isSaved)
    {
        if (!save.IsCampTutorialDone || save.Local.dailyAttendanceCampIconUnlocked)
            return false;
        save.Local.dailyAttendanceCampIconUnlocked = true;
        if (isSaved)
            save.SaveAccountSoon();
        return true;
    }
}
