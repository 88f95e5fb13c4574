using Engine;

/// <summary>
/// What a hero would leave behind for good. Whoever comes near the gate is told so, and has a moment to read it before
/// anything carries him through.
/// </summary>
sealed class LeftThings
{
    const float ReadingSeconds = 1.2f,
        OpenedSeconds = 4,
        SeenSeconds = 1.5f;

    bool _isHeroNear;
    double _readUntil,
        _seenUntil,
        _openedAt = double.NegativeInfinity;

    static Clock Clock => Game.Current.Clock;

    public bool IsBeingRead => !Clock.IsOver(_readUntil);

    /// <summary>A wall has just fallen before it, and nothing else keeps anybody here.</summary>
    public bool IsBeingSeen => !Clock.IsOver(_seenUntil);

    /// <summary>A wall has fallen, perhaps the one before the gate.</summary>
    public void WallFell() => _openedAt = Clock.Time;

    public void TellOf(RoomController room, Grid gate)
    {
        if (GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero)
            return;
        bool isNear = Math.Abs(hero.x - gate.x) + Math.Abs(hero.y - gate.y) <= 1;
        if (isNear && !_isHeroNear)
        {
            // Whoever struck the wall away still presses on, and has yet to see what lay behind it.
            bool isNew = !Clock.IsOver(_openedAt + OpenedSeconds);
            if (WordsFor(room) is { } words)
            {
                PopupCanvasManager.Instance.ShowSystemMessage(words, SystemMessages.UsualSeconds);
                _readUntil = Clock.Time + (isNew ? SeenSeconds : ReadingSeconds);
            }
            else if (isNew)
                _seenUntil = Clock.Time + SeenSeconds;
        }
        _isHeroNear = isNear;
    }

    /// <summary>Their key; null when nothing is left.</summary>
    static string? WordsFor(RoomController room) =>
        BlessingAltarController.FindUnused(room) is not null ? "UI_Altar_Left"
        : ChestController.FindUnopened(room) is not null ? "UI_Chest_Left"
        : null;
}
