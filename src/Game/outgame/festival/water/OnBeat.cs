using Engine;

/// <summary>A piece of the festival's water that moves with the song.</summary>
public abstract class OnBeat : Component
{
    /// <param name="beat">Of the song, or null while none is played. Below 0 it is still to begin.</param>
    /// <param name="beatSeconds">How long one lasts.</param>
    public abstract void Show(double? beat, double beatSeconds);

    /// <summary>Bright on the beat, and fading until the next one.</summary>
    protected static float Fading(double beat) => 1 - Ease.Soft.At((float)(beat - Math.Floor(beat)));
}
