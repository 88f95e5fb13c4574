/*
 * Gives SongLanterns the image whose alpha it raises as the song advances.
 */
using Engine;

public sealed class SongLantern : Component
{
    public required Image lit;
}
