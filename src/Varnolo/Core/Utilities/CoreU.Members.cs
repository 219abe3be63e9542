using System.Collections;
using System.Reflection;
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    [Flags]
    public enum MemberType
    {
        Field = 1,
        PrivateSetProperties = 2,
        PublicSetProperties = 4,
        ArrayElements = 8,
    }

    /// <summary>Returns the paths of all public members of an object, down to simple values.</summary>
    /// <param name="parentByType">Whether each path begins with the type that declares the member.</param>
    /// <param name="allowedTypes">If not empty, only members of these types are listed, and their own members aren't.</param>
    public static List<string> GetMemberList(object? target, MemberType members, bool parentByType, params Type[] allowedTypes) =>
        target == null ? [] : [.. new MemberWalk(members, allowedTypes).PathsIn(target, parentByType)];

    private sealed class MemberWalk(MemberType members, Type[] allowedTypes)
    {
        // The objects currently being visited, so that an object that refers back to itself doesn't cause an endless loop.
        // Value types are identified by their type, since none can contain another value of its own type.
        private readonly HashSet<object> _visiting = new(ReferenceEqualityComparer.Instance);

        public IEnumerable<string> PathsIn(object target, bool parentByType)
        {
            var type = target.GetType();
            var identity = type.IsValueType ? type : target;
            if (!_visiting.Add(identity)) yield break;
            var paths = members.HasFlag(MemberType.ArrayElements) && ElementType(type) is { } elementType && CanLookInto(type)
                ? PathsInElements((IEnumerable)target, elementType, parentByType ? $"{type.Name}/" : "")
                : PathsInMembers(target, type, parentByType);
            foreach (var path in paths) yield return path;
            _visiting.Remove(identity);
        }

        private IEnumerable<string> PathsInElements(IEnumerable list, Type elementType, string prefix) =>
            CanLookInto(elementType)
                ? list.Cast<object?>().SelectMany((element, index) => PathsBelow($"{prefix}Element {index}", element))
                : [];

        private IEnumerable<string> PathsInMembers(object target, Type type, bool parentByType)
        {
            foreach (var member in MembersOf(type))
            {
                var path = parentByType ? $"{member.DeclaringType!.Name}/{member.Name}" : member.Name;
                var memberType = TypeOf(member);
                if (CanLookInto(memberType))
                    foreach (var subPath in PathsBelow(path, ValueOf(member, target))) yield return subPath;
                else if (allowedTypes.Length == 0 || IsAllowed(memberType))
                    yield return path;
            }
        }

        private IEnumerable<string> PathsBelow(string path, object? value) =>
            value == null ? [] : PathsIn(value, parentByType: false).Select(subPath => $"{path}/{subPath}");

        private IEnumerable<MemberInfo> MembersOf(Type type)
        {
            const BindingFlags PublicInstance = BindingFlags.Public | BindingFlags.Instance;
            var fields = members.HasFlag(MemberType.Field) ? type.GetFields(PublicInstance) : [];
            var properties = type.GetProperties(PublicInstance).Where(property => property.GetIndexParameters().Length == 0
                && members.HasFlag(property.GetSetMethod() == null ? MemberType.PrivateSetProperties : MemberType.PublicSetProperties));
            return fields.Concat<MemberInfo>(properties);
        }

        private bool CanLookInto(Type type) =>
            !type.IsPrimitive && !type.IsEnum && !type.IsInterface && type != typeof(string) && !IsAllowed(type)
            && !typeof(Stageobject).IsAssignableFrom(type) && !type.IsAssignableFrom(typeof(Action));

        private bool IsAllowed(Type type) =>
            allowedTypes.Any(allowed => allowed.IsAssignableFrom(type) || ElementType(type) is { } element && allowed.IsAssignableFrom(element));
    }
}
