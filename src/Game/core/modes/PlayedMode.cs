/// <summary>
/// Keeps the object of the special mode that the hero plays: one for each run, so a mode may remember things in its
/// fields. An interrupted run goes on with a new one.
/// </summary>
sealed class PlayedMode
{
    (GameModeType Type, SpecialMode? Mode) _kept;

    /// <summary>Ask <see cref="SpecialMode.Of"/> instead.</summary>
    public SpecialMode? Find(GameModeType type, Func<GameModeType, SpecialMode?> create)
    {
        if (type != SaveLoadDataManager.Instance.CurrentGameMode)
            return create(type);
        if (type != _kept.Type)
            _kept = (type, create(type));
        return _kept.Mode;
    }

    /// <summary>Called when a run begins or goes on, or it would get the object of the last one.</summary>
    public void Forget() => _kept = default;
}
