/// <summary>One strike that a note needs: along which lane, and on which beat.</summary>
public readonly record struct SongStrike(MoonCollectDirection Lane, float Beat);
