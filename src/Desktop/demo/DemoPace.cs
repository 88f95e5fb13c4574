/// <summary>
/// The time of a demo, which waits for slow pictures, for those that are saved and for the server, or it would show
/// something else each time.
/// </summary>
/// <param name="speed">How many times as fast as the window's time this one may run.</param>
sealed class DemoPace(DemoLine line, double speed)
{
    const double LongestPicture = 1 / 60.0;

    double _lastPicture = Window.Now,
        _played = Window.Now;

    /// <summary>Seconds at which the next picture is due.</summary>
    /// <param name="isFirstPictureShown">Until then, answers can't be waited for.</param>
    public double Next(bool isFirstPictureShown)
    {
        double now = Window.Now;
        if (!isFirstPictureShown || !line.LookForDue())
            _played += Math.Min((now - _lastPicture) * speed, LongestPicture);
        _lastPicture = now;
        return _played;
    }
}
