using System.Numerics;
using Engine;

/// <summary>
/// Notices when the player returns to this device. He returns when the window gets the focus, and also with the mouse
/// or a press after a rest: with two devices on one desk, both windows keep their focus.
/// </summary>
/// <param name="seen">Called at each sign of him. True if he was away before it.</param>
sealed class Presence(Action<bool> seen)
{
    static readonly TimeSpan _leastAway = TimeSpan.FromSeconds(3),
        _leastRest = TimeSpan.FromSeconds(20);

    /// <summary>When he was last seen.</summary>
    TimeSpan _last;

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    public void Begin()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Touch;
        // The mouse moves before the first click, which would otherwise fall on yesterday's camp.
        input.PointerMoved += Touch;
        input.KeyPressed += Press;
        Application application = Game.Current.Application;
        application.FocusLost += Leave;
        application.Paused += Leave;
        application.FocusGained += Return;
        application.Resumed += Return;
    }

    public void End()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Touch;
        input.PointerMoved -= Touch;
        input.KeyPressed -= Press;
        Application application = Game.Current.Application;
        application.FocusLost -= Leave;
        application.Paused -= Leave;
        application.FocusGained -= Return;
        application.Resumed -= Return;
    }

    /// <summary>
    /// The mouse moves over a window before the window gets the focus. So one without focus is a window that the player
    /// had left.
    /// </summary>
    void Touch(int pointer, Vector2 place) => See(Game.Current.Application.HasFocus ? _leastRest : _leastAway);

    void Press(Key key) => See(_leastRest);

    void Leave() => _last = Now;

    void Return() => See(_leastAway);

    /// <param name="least">He was away if he wasn't seen for this long.</param>
    void See(TimeSpan least)
    {
        bool wasAway = Now - _last >= least;
        _last = Now;
        seen(wasAway);
    }
}
