/*
 * Nests two empty subclasses here, so their members come from the bases.
 */
namespace OutGame.Backend;

public static partial class BackendCompatibilityDtos
{
    public sealed class CharacterFragmentSnapshotDto : CharacterFragmentSnapshotFb;

    public sealed class CharacterProgressDto : CharacterProgressEntryFb;
}
