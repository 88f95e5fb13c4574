using System.Numerics;

namespace Engine;

/// <summary>All that is seen in the world of a game, its light, and the camera that looks at it.</summary>
public sealed class Drawing
{
    /// <summary>
    /// How many places each sprite may move on average before it is cheaper to sort all of them anew.
    /// </summary>
    const int MostMoves = 8;

    /// <summary>
    /// Gaps are closed with the next picture, or earlier when there are more than this: without a window no picture
    /// comes.
    /// </summary>
    const int MostGaps = 256;

    static readonly Comparison<Drawn> _byPlace = (one, other) =>
        IsBefore(one, other) ? -1
        : IsBefore(other, one) ? 1
        : 0;

    // What is switched off leaves a null until the next picture: hundreds of sparks come and go between two pictures.
    readonly List<Drawn> _drawn = [];
    readonly List<RoomLight> _lights = [];
    int _gaps;

    // Whether each sprite knows its place in the tree.
    bool _isCounted;

    public Camera? Camera { get; internal set; }

    /// <summary>The colour of the air where no light falls.</summary>
    public Color Dark { get; set; } = Color.White;

    /// <summary>What lies beyond the edge of the world.</summary>
    public Color Beyond { get; set; } = Color.Parse("#150c22");

    /// <summary>From 0 to 1, also without a window.</summary>
    public float LightAt(Vector2 point)
    {
        float light = Dark.R * 0.3f + Dark.G * 0.59f + Dark.B * 0.11f;
        foreach (RoomLight lamp in _lights)
            light += lamp.At(point);
        return Math.Clamp(light, 0, 1);
    }

    /// <summary>Back to front.</summary>
    public void Draw(SpriteList into, SpriteList lights, in CanvasFit fit)
    {
        if (Camera is null)
            return;
        View view = Camera.View(fit);
        Sort(Camera.Game.Tree.Root);
        foreach (RoomLight lamp in _lights)
            lamp.Draw(lights, view);
        bool glows = false;
        for (int i = 0; i < _drawn.Count; i++)
        {
            // A sprite whose drawing has failed was switched off, perhaps with others, and that leaves gaps.
            if (_drawn[i] is not { } drawn)
                continue;
            // The glow of the lamps lies over floors and walls, and behind everything that stands on them.
            if (!glows && drawn.order > 0)
            {
                glows = true;
                foreach (RoomLight lamp in _lights)
                    lamp.DrawGlow(into, view);
            }
            try
            {
                drawn.Draw(into, view);
            }
            catch (Exception problem)
            {
                drawn.GiveUpDrawing(problem);
            }
        }
    }

    /// <summary>
    /// Something came into the tree or moved within it, so the order of sprites in equal places must be counted again.
    /// </summary>
    internal void CountAgain() => _isCounted = false;

    internal void Add(Drawn drawn)
    {
        drawn.ListPlace = _drawn.Count;
        _drawn.Add(drawn);
        CountAgain();
    }

    internal void Remove(Drawn drawn)
    {
        _drawn[drawn.ListPlace] = null!; // Taken out before the list is put in order.
        if (++_gaps <= Math.Max(MostGaps, _drawn.Count / 2))
            return;
        CloseGaps();
        KeepPlaces();
    }

    internal void Add(RoomLight light) => _lights.Add(light);

    internal void Remove(RoomLight light) => _lights.Remove(light);

    /// <summary>Little changes from one picture to the next, so the old order is nearly right.</summary>
    void Sort(SceneObject root)
    {
        if (_gaps > 0)
            CloseGaps();
        if (!_isCounted)
        {
            int next = 0;
            Count(root, ref next);
            _isCounted = true;
        }
        PutInOrder();
        KeepPlaces();
    }

    void PutInOrder()
    {
        int most = MostMoves * _drawn.Count;
        for (int i = 1; i < _drawn.Count; i++)
        {
            Drawn drawn = _drawn[i];
            int place = i;
            while (place > 0 && IsBefore(drawn, _drawn[place - 1]))
            {
                _drawn[place] = _drawn[place - 1];
                place--;
            }
            _drawn[place] = drawn;
            most -= i - place;
            if (most >= 0)
                continue;
            // A whole room came at once.
            _drawn.Sort(_byPlace);
            return;
        }
    }

    void CloseGaps()
    {
        _drawn.RemoveAll(static drawn => drawn is null);
        _gaps = 0;
    }

    void KeepPlaces()
    {
        for (int i = 0; i < _drawn.Count; i++)
            _drawn[i].ListPlace = i;
    }

    static bool IsBefore(Drawn one, Drawn other) =>
        one.order != other.order ? one.order < other.order : one.TreePlace < other.TreePlace;

    /// <summary>Numbers all sprites in the order of the tree.</summary>
    static void Count(SceneObject at, ref int next)
    {
        if (!at.IsActive)
            return;
        // By number: walking a read-only list with foreach leaves garbage for each picture.
        for (int i = 0; i < at.Components.Count; i++)
            if (at.Components[i] is Drawn drawn)
                drawn.TreePlace = next++;
        for (int i = 0; i < at.Children.Count; i++)
            Count(at.Children[i], ref next);
    }
}
