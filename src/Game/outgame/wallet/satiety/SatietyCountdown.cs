using Engine;
using OutGame.Backend;

/// <summary>
/// Satiety grows back by one point after the other. The server counts them. This only predicts when the next point is
/// due, and reads the satiety then.
/// </summary>
public sealed class SatietyCountdown(UserCurrencyManager purse)
{
    /// <summary>Seconds until the server is asked again, after the first failure, the second and all others.</summary>
    static readonly IReadOnlyList<float> _waits = [5, 15, 60];

    /// <summary>
    /// From when on the seconds in the save count. Null after a start of the game until the server has answered: nobody
    /// knows how long the game was closed.
    /// </summary>
    TimeSpan? _since;
    TimeSpan _askAgainAt;

    /// <summary>How many answers the server had given, to any request, when it was last asked in vain.</summary>
    long _answersBefore;
    int _failures;
    bool _isAsking;

    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;
    static TimeSpan Now => Game.Current.Clock.SinceStart;
    static long Answers => Game.Of<ServerConnection>().Answers;

    /// <summary>Whether a point must have grown that the server hasn't told yet.</summary>
    public bool IsDue => IsGrowing && SecondsLeft <= 0;

    /// <summary>Seconds until the next point; 0 if the satiety is full.</summary>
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

    /// <summary>Whether the time isn't known because the server didn't answer at the start of the game.</summary>
    bool IsUnknown => _since is null && purse.InitialSyncTask is { IsCompleted: true } && IsGrowing;

    bool IsWanted => IsDue || IsUnknown;
    bool IsGrowing => Server.satiety < purse.Stamina.Most;

    public void Begin(float seconds)
    {
        Server.satietyRegenTimer = seconds;
        _since = Now;
    }

    /// <summary>Called when this device has changed the satiety by itself.</summary>
    /// <param name="wasFull">If so, the next point begins to grow now. Otherwise it already does.</param>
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
    /// Reads the satiety when a point is due. If the server doesn't answer, it is asked less and less often.
    /// </summary>
    public void Look()
    {
        if (_isAsking || !IsWanted)
            return;
        // If the server has answered any other request since, the network is back.
        bool isTooSoon = Now < _askAgainAt && Answers == _answersBefore;
        if (!isTooSoon)
            Ask().Watch("asking for the satiety that has grown");
    }

    async Task Ask()
    {
        _isAsking = true;
        try
        {
            // The point stays due if the server has answered, but its count can't be used yet because a change of this
            // device is still on its way.
            bool isTold = await purse.Stamina.Read();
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
