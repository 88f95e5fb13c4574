/// <summary>
/// Keeps the special mode that the hero plays: one object for each run, so a mode may remember things in its fields. An
/// interrupted run goes on with a new one.
/// </summary>
sealed class PlayedMode
{
    (GameModeType Type, SpecialMode? Mode) _kept;

    /// <summary>The one that the save names; null for the campaign and the first lessons.</summary>
    public SpecialMode? Now
    {
        get
        {
            GameModeType type = SaveLoadDataManager.Instance.CurrentGameMode;
            if (type != _kept.Type)
                _kept = (type, SpecialMode.Of(type));
            return _kept.Mode;
        }
    }

    /// <summary>Called when a run begins or goes on, or it would get the object of the last one.</summary>
    public void Forget() => _kept = default;
}
