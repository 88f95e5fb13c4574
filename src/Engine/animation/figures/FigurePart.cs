namespace Engine;

/// <summary>
/// A part that moves as one. Its parent is the number of another part, or -1 where only the whole figure moves it.
/// </summary>
public readonly record struct FigurePart(string Name, int Parent, float PivotX, float PivotY);

/// <summary>
/// A sprite of a part, or of the whole figure where that is -1. Those of one part can lie in front of and behind
/// others.
/// </summary>
public readonly record struct FigurePiece(int Part, PagePiece Piece);
