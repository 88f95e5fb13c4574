/*
 * Holds two numbers: _target, the highest total reported since the last reset, and _displayed,
 * which the text shows at the moment. SetDamage raises the target and starts Co_Count, which moves
 * the displayed number up to it. Refresh shows or hides the record by the current game mode, at
 * the start and whenever a room starts or a hero spawns. Hiding resets both numbers to 0, and so
 * does showing a hidden record.
 */
using System.Collections;
using Engine;

/// <summary>
/// Shows during a raid how much damage the boss has taken so far. The number runs up to each new total.
/// </summary>
public sealed class RaidRecord : Component
{
    /// <summary>
    /// Bounds for SecondsFor. With the duration of 0.45, a gain of 999 takes 0.45 + 0.08 * 3 = 0.69
    /// seconds, while 99,999 would take 0.85 and is cut to 0.8.
    /// </summary>
    const float LeastSeconds = 0.18f,
        MostSeconds = 0.8f;

    public required Box raidRecordRoot;
    public required Text raidRecordScoreText;
    public float raidRecordCountDuration = 0.45f;

    Routine? _counting;
    long _displayed,
        _target;

    static bool IsRaid => SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.BorderBlockade;

    /// <summary>How many seconds the number takes to run up by that much.</summary>
    public float SecondsFor(long more) =>
        Math.Clamp(raidRecordCountDuration + 0.08f * MathF.Log10(more + 1f), LeastSeconds, MostSeconds);

    public void Show()
    {
        // SetDamage comes through here with each report. Without this return, every one would set
        // the number back to 0.
        if (raidRecordRoot.Object.IsOn)
            return;
        Reset();
        raidRecordRoot.Object.IsOn = true;
    }

    public void Hide()
    {
        Reset();
        raidRecordRoot.Object.IsOn = false;
    }

    public void Refresh()
    {
        if (IsRaid)
            Show();
        else
            Hide();
    }

    public void SetDamage(long cumulativeDamage, long bossMaxHp)
    {
        if (!IsRaid)
            return;
        Show();
        // Damage beyond the boss's health isn't counted: 1,200 against 1,000 health gives 1,000. A
        // negative health counts as 0.
        long target = Math.Clamp(cumulativeDamage, 0, Math.Max(0, bossMaxHp));
        // The total only grows until the next reset. An equal or lower report leaves a running
        // count undisturbed.
        if (target <= _target)
            return;
        _target = target;
        _counting?.Stop();
        // Starts from the number on display, not from the old target, so an interrupted count goes
        // on without a jump: stopped at 400 on its way to 500, it runs from 400 to the new total.
        _counting = Run(Co_Count(_displayed, target));
    }

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart += RoomStarted;
        events.OnPlayerSpawned += HeroCame;
    }

    protected override void Started() => Refresh();

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomStart -= RoomStarted;
        events.OnPlayerSpawned -= HeroCame;
    }

    void RoomStarted(Room room) => Refresh();

    void HeroCame(Player hero) => Refresh();

    void Reset()
    {
        // The count has to stop first, or it would write over the 0 in the next frame.
        _counting?.Stop();
        _target = 0;
        Write(0);
    }

    IEnumerator Co_Count(long from, long to)
    {
        float seconds = SecondsFor(to - from);
        double end = Clock.RealTime + seconds;
        while (!Clock.IsRealOver(end))
        {
            yield return null;
            double left = Math.Max(0, end - Clock.RealTime) / seconds;
            // Fast at first, then slower. Halfway through the time left is 0.5, so 1 - 0.125 =
            // 0.875 of the way is done: from 0 to 1,000 it shows 875.
            Write(from + (long)Math.Round((to - from) * (1 - left * left * left)));
        }
        Write(to);
    }

    void Write(long score)
    {
        // Spares the formatting when the number is unchanged. The check for an empty text lets the
        // very first 0 through, since _displayed is 0 from the beginning.
        if (score == _displayed && raidRecordScoreText.Value.Length > 0)
            return;
        _displayed = score;
        raidRecordScoreText.Value = score.ToString("N0", AnimatedCurrencyDisplay.NumberFormatProvider);
    }
}
