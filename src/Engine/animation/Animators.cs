namespace Engine;

/// <summary>Moves all clips of a game on by one step, in the order in which their figures were switched on.</summary>
public sealed class Animators(Game game)
{
    readonly List<Figure> _figures = [];
    int _next;

    internal Game Game => game;

    internal void Add(Figure figure) => _figures.Add(figure);

    internal void Remove(Figure figure)
    {
        int place = _figures.IndexOf(figure);
        if (place < 0) return;
        _figures.RemoveAt(place);
        // Whoever leaves during a step must not make its neighbour miss it.
        if (place < _next) _next--;
    }

    internal void Step()
    {
        int count = _figures.Count;
        for (_next = 0; _next < Math.Min(count, _figures.Count);) _figures[_next++].Advance();
        _next = 0;
    }
}
