using Engine;

/// <summary>A blessing that builds up stacks or the like, and lets the player hear it.</summary>
public abstract class GatheringBuff : BlessBuff
{
    /// <summary>Played at each gain, a little higher each time, and when everything is lost.</summary>
    public SoundClip? gained,
        lost;
}
