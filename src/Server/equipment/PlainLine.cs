using Engine;

namespace Server;

/// <summary>Pieces of equipment, as far as the server counts with them. The game reads more from the same file.</summary>
[Folder(Folder, Many = true)]
public sealed class PlainLine : EquipmentLine;
