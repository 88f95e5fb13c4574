using Engine;

/// <summary>A piece of the festival's scenery that moves with the song.</summary>
public abstract class OnBeat : Component
{
    /// <param name="beat">
    /// Where the song is, counted in beats. Below 0 it is about to begin; null while no song is played.
    /// </param>
    /// <param name="beatSeconds">How long the present beat lasts.</param>
    public abstract void Show(double? beat, double beatSeconds);

    /// <summary>Bright on the beat, and fading until the next one.</summary>
    protected static float Fading(double beat) => 1 - Ease.Soft.At((float)(beat - Math.Floor(beat)));
}
