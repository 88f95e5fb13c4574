using Engine;
using OutGame.Backend;

/// <summary>
/// When the next point has grown. The server counts the points; here they are only foreseen, and asked for when one is
/// due.
/// </summary>
public sealed class SatietyCountdown(UserCurrencyManager purse)
{
    static readonly IReadOnlyList<float> _waits = [5, 15, 60];

    /// <summary>
    /// The seconds in the save run down from then on. Null after a start, as long as nothing is known: the game may
    /// have been closed for days.
    /// </summary>
    TimeSpan? _since;
    TimeSpan _askAgainAt;
    long _answersBefore;
    int _failures;
    bool _isAsking;

    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;
    static TimeSpan Now => Game.Current.Clock.SinceStart;
    static long Answers => Game.Of<ServerConnection>().Answers;

    public bool IsDue => IsGrowing && SecondsLeft <= 0;

    /// <summary>Seconds until the next point; 0 while nothing grows.</summary>
    public float SecondsLeft
    {
        get
        {
            if (!IsGrowing)
                return 0;
            float left = Server.satietyRegenTimer > 0 ? Server.satietyRegenTimer : purse.SatietyRegenSeconds;
            return _since is { } since ? Math.Max(0, left - (float)(Now - since).TotalSeconds) : left;
        }
    }

    /// <summary>Whether the answer that should have told the time at the start never came.</summary>
    bool IsUnknown => _since is null && purse.InitialSyncTask is { IsCompleted: true } && IsGrowing;

    bool IsWanted => IsDue || IsUnknown;
    bool IsGrowing => Server.satiety < purse.MaxSatiety;

    public void Begin(float seconds)
    {
        Server.satietyRegenTimer = seconds;
        _since = Now;
    }

    /// <summary>Follows a change that the device has made by itself.</summary>
    /// <param name="wasFull">Only then does the next point begin to grow now.</param>
    public void Follow(bool wasFull)
    {
        if (!IsGrowing)
            Begin(0);
        else if (wasFull)
            Begin(purse.SatietyRegenSeconds);
        else
            _since ??= Now;
    }

    /// <summary>
    /// Once a point is due, the server says how many there are. Without a line it is asked ever more rarely.
    /// </summary>
    public void Look()
    {
        if (_isAsking || !IsWanted)
            return;
        // Any answer says that the line is back.
        bool isTooSoon = _failures > 0 && Now < _askAgainAt && Answers == _answersBefore;
        if (!isTooSoon)
            Ask().Watch("asking for the satiety that has grown");
    }

    async Task Ask()
    {
        _isAsking = true;
        try
        {
            // While the server owes an answer to a change, its count says nothing, and the point stays due.
            bool isTold = await purse.Stamina.Read(showLoading: false);
            if (isTold && !IsWanted)
                _failures = 0;
            else
            {
                _askAgainAt = Now + TimeSpan.FromSeconds(_waits[Math.Min(_failures, _waits.Count - 1)]);
                _failures++;
                _answersBefore = Answers;
            }
        }
        finally
        {
            _isAsking = false;
        }
    }
}
