namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>
    /// The members that <c>GetMemberList</c> includes. That method is in Varnolo.Shelf, but this type must be here, because a class can't be spread over two
    /// assemblies.
    /// </summary>
    [Flags]
    public enum MemberType
    {
        Field = 1,
        PrivateSetProperties = 2,
        PublicSetProperties = 4,
        ArrayElements = 8,
    }
}
