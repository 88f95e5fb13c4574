using Engine;

/// <summary>Shows how far the song is: a line of lanterns that light up one after the other.</summary>
public sealed class SongLanterns : Component
{
    readonly List<SongLantern> _lanterns = [];

    /// <param name="part">How much of the song is over, from 0 to 1.</param>
    public void Show(float part)
    {
        if (_lanterns.Count == 0)
            Object.GetAllInChildren(_lanterns);
        for (int i = 0; i < _lanterns.Count; i++)
            _lanterns[i].lit.tint = Color.White.WithAlpha(Math.Clamp(part * _lanterns.Count - i, 0, 1));
    }
}
