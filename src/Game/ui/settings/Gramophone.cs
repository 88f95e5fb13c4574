/*
 * Turns the music's volume into movement, frame by frame. Update eases the horn towards the scale
 * that ScaleAt gives, adds a pulse while there is sound, and places the notes by the real clock.
 * The notes and the listener's clip are switched only when sound starts or stops, which _plays
 * remembers.
 */
using Engine;

/// <summary>
/// Shows how loud the music is: the louder, the larger its horn. While there is music, notes rise from it and somebody
/// dances.
/// </summary>
public sealed class Gramophone : Component
{
    const float Smallest = 0.92f,
        Largest = 1.06f,
        SwellSeconds = 0.15f,
        Beat = 0.01f,
        BeatSeconds = 0.5f,
        RiseSeconds = 2,
        Rise = 90;

    public required Box horn,
        notes;
    public required FigureImage listener;

    float _scale;
    bool? _plays;

    static float Volume => SoundManager.Instance.GetBGMMute() ? 0 : SoundManager.Instance.GetBGMVolume();

    protected override void Enabled()
    {
        // Null equals neither true nor false, so the next Update sets notes and listener anew.
        _plays = null;
        _scale = ScaleAt(Volume);
    }

    protected override void Update()
    {
        float volume = Volume,
            wanted = ScaleAt(volume),
            way = (Largest - Smallest) / SwellSeconds * Object.Delta;
        // Limits the step per frame: from silence to a volume of 1 the horn takes 0.15 s.
        _scale = Math.Clamp(wanted, _scale - way, _scale + way);
        float time = (float)Clock.RealTime;
        // The pulse jumps to 0.01 every half second and shrinks evenly to 0.
        horn.Object.LocalScale = new(_scale + (volume > 0 ? Beat * (1 - time % BeatSeconds / BeatSeconds) : 0));
        if (_plays != volume > 0)
        {
            _plays = volume > 0;
            notes.Object.IsOn = volume > 0;
            listener.Play(volume > 0 ? "cheer" : "idle");
        }
        for (int i = 0; i < notes.Object.Children.Count; i++)
        {
            SceneObject note = notes.Object.Children[i];
            // Spreads the notes evenly: with four, each is a quarter of the way ahead of the one
            // before.
            float part = (time / RiseSeconds + i / (float)notes.Object.Children.Count) % 1;
            note.Need<Box>().Shift = new(0, Rise * part);
            Image image = note.Need<Image>();
            // Fades slowly at first: halfway up, the alpha is still 0.75.
            image.tint = image.tint.WithAlpha(1 - part * part);
        }
    }

    static float ScaleAt(float volume) => Smallest + (Largest - Smallest) * volume;
}
