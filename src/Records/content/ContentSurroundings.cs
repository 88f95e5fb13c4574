using System.Collections.Concurrent;

/// <summary>What a file needs of all others while it is read.</summary>
/// <param name="Shapes">The fields of each class that was asked for so far.</param>
/// <param name="SkipsUnknown">As <see cref="ContentReader.SkipsUnknown"/>.</param>
/// <param name="IsChecked">As <see cref="ContentReader.IsChecked"/>.</param>
sealed record ContentSurroundings(
    Content Content,
    ContentClasses Classes,
    ConcurrentDictionary<Type, ContentShape> Shapes,
    bool SkipsUnknown,
    bool IsChecked
);
