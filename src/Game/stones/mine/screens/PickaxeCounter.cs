using Engine;

/// <summary>Shows how many pickaxes there are, and how long until the next one comes.</summary>
public sealed class PickaxeCounter : Component
{
    public required Text countText;

    /// <summary>
    /// Null where there is no room for it, as in the list of modes. Then the time takes the place of the number while
    /// no pickaxe is left.
    /// </summary>
    public Text? timeText;

    /// <summary>The time is seen only when no pickaxe is left, as always without <see cref="timeText"/>.</summary>
    public bool isShort;
    public Color noneColor = Color.Parse("#ff9a8a");

    /// <summary>How much lower the number stands while there is no time below it.</summary>
    public float alone;

    Color? _color;
    int? _shownSeconds;

    /// <summary>False once the number was written anew, since it may have taken the place of the time.</summary>
    bool _isTimeWritten;

    protected override void Created() => _color = countText.color;

    protected override void Enabled()
    {
        HiddenMineLocalState.OnGoldenPickaxeChanged += Show;
        Show(HiddenMineLocalState.GoldenPickaxe);
    }

    protected override void Disabled() => HiddenMineLocalState.OnGoldenPickaxeChanged -= Show;

    protected override void Update()
    {
        HiddenMineLocalState.TryRefreshPickaxeWhenRegenTimerExpires();
        int enough = isShort || timeText is null ? 1 : HiddenMineLocalState.MaxGoldenPickaxe;
        int? seconds =
            HiddenMineLocalState.GoldenPickaxe < enough
                ? (int)MathF.Ceiling(HiddenMineLocalState.RemainingRegenTime)
                : null;
        if (_isTimeWritten && seconds == _shownSeconds)
            return;
        (_isTimeWritten, _shownSeconds) = (true, seconds);
        string time = seconds is null ? "" : $"{seconds / 60:D2}:{seconds % 60:D2}";
        if (timeText is not null)
        {
            timeText.Value = time;
            countText.Object.Need<Box>().Shift = new(0, time.Length > 0 ? 0 : -alone);
        }
        else if (seconds is not null)
            countText.Value = time;
    }

    void Show(int count)
    {
        countText.Value = timeText is null ? $"{count}" : $"{count}/{HiddenMineLocalState.MaxGoldenPickaxe}";
        countText.color = count > 0 ? _color : noneColor;
        _isTimeWritten = false;
    }
}
