using Engine;

/// <summary>
/// The key of the current day. It is built once a day, because the gauge in the fight reads it all the time.
/// </summary>
sealed class EventToday
{
    string _key = "";
    long _from,
        _until;

    public static string Key => Game.Own<EventToday>().Read();

    string Read()
    {
        long now = DailyResetPolicy.NowUtcMs;
        // A clock that was wrong may have been set back.
        if (now < _from || now >= _until)
        {
            _key = DailyResetPolicy.DayKey();
            _from = now;
            _until = DailyResetPolicy.NextResetAt(now, 0);
        }
        return _key;
    }
}
