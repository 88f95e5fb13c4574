namespace Engine;

/// <summary>All that is seen in the world of a game, and the camera that looks at it.</summary>
public sealed class Drawing
{
    readonly List<Drawn> _drawn = [];

    internal void Add(Drawn drawn) => _drawn.Add(drawn);
    internal void Remove(Drawn drawn) => _drawn.Remove(drawn);

    /// <summary>Back to front.</summary>
    public void DrawWorld(SpriteList into, in View view)
    {
        Sort();
        foreach (Drawn drawn in _drawn) drawn.Draw(into, view);
    }

    /// <summary>Little changes from one picture to the next, so the old order is nearly right. Equal places keep theirs.</summary>
    void Sort()
    {
        for (int i = 1; i < _drawn.Count; i++)
        {
            Drawn drawn = _drawn[i];
            int place = i;
            while (place > 0 && _drawn[place - 1].order > drawn.order) { _drawn[place] = _drawn[place - 1]; place--; }
            _drawn[place] = drawn;
        }
    }
}
