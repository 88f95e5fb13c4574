namespace Engine;

/// <summary>Moves all clips of a game on by one step, in the order in which they were switched on.</summary>
public sealed class Animators
{
    readonly List<IAnimated> _animated = [];
    int _next,
        _end;

    internal void Add(IAnimated animated) => _animated.Add(animated);

    internal void Remove(IAnimated animated)
    {
        int place = _animated.IndexOf(animated);
        _animated.RemoveAt(place);
        // The places behind it move up: the step under way must neither miss a neighbour nor reach a newcomer.
        if (place < _next)
            _next--;
        if (place < _end)
            _end--;
    }

    internal void Step()
    {
        _end = _animated.Count;
        for (_next = 0; _next < _end; )
        {
            IAnimated animated = _animated[_next++];
            try
            {
                animated.Step();
            }
            catch (Exception problem)
            {
                Log.Error($"[animation] {animated} failed", problem);
            }
        }
        (_next, _end) = (0, 0);
    }
}

/// <summary>What plays clips: a figure by itself, or an animator that leads one.</summary>
interface IAnimated
{
    void Step();
}
