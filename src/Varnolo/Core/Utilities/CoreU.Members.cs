namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>The members that <c>GetMemberList</c> includes, which is in Varnolo.Shelf.</summary>
    [Flags]
    public enum MemberType
    {
        Field = 1,
        PrivateSetProperties = 2,
        PublicSetProperties = 4,
        ArrayElements = 8,
    }
}
