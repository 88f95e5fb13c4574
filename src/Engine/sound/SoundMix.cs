using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>What holds for all sounds at once.</summary>
struct SoundMix
{
    public float Volume;
    public Vector2 Ear;
    public bool IsPaused;
    public GroupVolumes Groups;

    public readonly float VolumeOf(SoundGroup group) => Volume * Groups[(int)group];

    /// <summary>One for each <see cref="SoundGroup"/>.</summary>
    [InlineArray(4)]
    public struct GroupVolumes
    {
        float _first;
    }
}
