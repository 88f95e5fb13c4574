using Engine;

/// <summary>A blessing that builds something up.</summary>
public abstract class GatheringBuff : BlessBuff
{
    /// <summary>Heard whenever there is more, a little higher each time, and when it is lost.</summary>
    public SoundClip? gained,
        lost;

    /// <summary>Flies ahead of the hero when all of it goes into his skill.</summary>
    public Template? released;
}
